#pragma once

#include <string>
#include <string_view>

namespace services {

// So many lower-case hexadecimal digits that nobody can guess: the program's seed has no part in them.
std::string RandomHex(std::size_t digits);
// SHA-256, in hexadecimal: what is stored in a secret's place.
std::string Digest(std::string_view secret);

}  // namespace services
