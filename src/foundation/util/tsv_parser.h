#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace TSVParser {

// Rows end at carriage returns only, and are trimmed, so empty cells at their ends vanish. An empty row is one empty
// cell. There is no header and no quoting.
std::vector<std::vector<std::string>> Parse(std::string_view tsvString);

}  // namespace TSVParser
