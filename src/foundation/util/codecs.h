#pragma once

#include <string>
#include <string_view>

// Both work on bytes, and throw std::invalid_argument for input that isn't of their format.

namespace Base64 {

std::string Encode(std::string_view bytes);
std::string Decode(std::string_view text);  // white space is passed over

}  // namespace Base64

namespace Lzf {

std::string Compress(std::string_view bytes);
std::string Decompress(std::string_view block);

}  // namespace Lzf
