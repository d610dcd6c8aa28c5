/*
 * Cuts a text into rows and cells, copied into strings that outlive the input.
 */
#include "foundation/util/tsv_parser.h"

#include "engine/core.h"

std::vector<std::vector<std::string>> TSVParser::Parse(std::string_view tsvString) {
    std::vector<std::vector<std::string>> rows;
    for (const std::string_view row : Split(tsvString, '\r')) {
        // In CRLF text each line feed lands at the start of the next row, where Trim removes it.
        const auto cells = Split(Trim(row), '\t');
        rows.emplace_back(cells.begin(), cells.end());
    }
    return rows;
}
