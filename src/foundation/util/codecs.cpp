/*
 * Turns bytes into Base64 text or LZF blocks and back, all in memory. Both Base64 directions use a
 * bit buffer: new bits enter at the bottom, and `count` says how many of the lowest still wait to
 * go out. Compress finds repeats through a table of hashed three-byte groups, and Decompress
 * replays the resulting runs and references on its own output.
 */
#include "foundation/util/codecs.h"

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <vector>

namespace Base64 {
namespace {

constexpr std::string_view kDigits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

std::string Encode(std::string_view bytes) {
    std::string text;
    unsigned bits = 0, count = 0;
    for (const unsigned char byte : bytes) {
        bits = bits << 8 | byte;
        // Bits already written stay above the waiting ones; the mask with 63 removes them.
        for (count += 8; count >= 6; count -= 6) text += kDigits[bits >> (count - 6) & 63];
    }
    // Two or four bits are left over and are filled up with zeros: "M" (77) gives 19 and 16, so
    // "TQ==".
    if (count > 0) text += kDigits[bits << (6 - count) & 63];
    // The outer remainder turns a padding of 4 into 0 when the text is already full.
    return text.append((4 - text.size() % 4) % 4, '=');
}

std::string Decode(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](unsigned char c) { return std::isspace(c); });
    if (digits.size() % 4 != 0) throw std::invalid_argument("not Base64: wrong length");
    // A third "=" stays in place and is then refused as a foreign character.
    for (int padding = 0; padding < 2 && digits.ends_with('='); ++padding) digits.pop_back();

    std::string bytes;
    unsigned bits = 0, count = 0;
    for (const char digit : digits) {
        const std::size_t value = kDigits.find(digit);
        if (value == std::string_view::npos) throw std::invalid_argument("not Base64: a foreign character");
        bits = bits << 6 | value;
        // The cast keeps the lowest eight bits. Filler bits at the end never make up a byte and
        // are dropped.
        for (count += 6; count >= 8; count -= 8) bytes += static_cast<char>(bits >> (count - 8));
    }
    return bytes;
}

}  // namespace Base64

// A block is a row of these, in bits:
//     000LLLLL, then L + 1 bytes as they are
//     LLLDDDDD DDDDDDDD             L + 2 bytes again, from D + 1 back
//     111DDDDD LLLLLLLL DDDDDDDD    L + 9 bytes again
namespace Lzf {
namespace {

constexpr int kHashBits = 14;
// These follow from the field widths: 5 bits + 1 = 32, 13 bits + 1 = 8192, 255 + 9 = 264. Compress
// and Decompress must agree on them.
constexpr std::size_t kLongestRun = 32, kFarthest = 8192, kShortestMatch = 3, kLongestMatch = 264, kLongCode = 7;

std::size_t HashAt(std::string_view bytes, std::size_t at) {
    std::uint32_t three = 0;
    for (const unsigned char byte : bytes.substr(at, kShortestMatch)) three = three << 8 | byte;
    // The product wraps at 32 bits, and its top 14 bits are an index that fits the table in
    // Compress.
    return three * 2654435761u >> (32 - kHashBits);
}

std::size_t MatchLength(std::string_view bytes, std::size_t earlier, std::size_t at) {
    // Also catches the table's mark for "not seen", which is the size of the input and so beyond
    // `at`.
    if (earlier >= at || at - earlier > kFarthest) return 0;
    const std::string_view ahead = bytes.substr(at, kLongestMatch);
    // The earlier text may run on into the text ahead, so a match can be longer than its distance.
    // Comparing the bytes also weeds out hash collisions.
    return std::ranges::mismatch(ahead, bytes.substr(earlier)).in1 - ahead.begin();
}

void PutRuns(std::string& block, std::string_view literal) {
    for (std::size_t at = 0; at < literal.size(); at += kLongestRun) {
        const std::string_view run = literal.substr(at, kLongestRun);
        block.append(1, static_cast<char>(run.size() - 1)).append(run);
    }
}

void PutMatch(std::string& block, std::size_t distance, std::size_t length) {
    const std::size_t code = length - 2, back = distance - 1;
    // A length of at least 3 makes the code at least 1, so this byte is 32 or more and can't be
    // taken for a literal run.
    block += static_cast<char>(std::min(code, kLongCode) << 5 | back >> 8);
    if (code >= kLongCode) block += static_cast<char>(code - kLongCode);
    block += static_cast<char>(back);
}

}  // namespace

std::string Compress(std::string_view bytes) {
    std::vector<std::size_t> lastSeen(1 << kHashBits, bytes.size());
    std::string block;
    std::size_t written = 0;
    // Written as a sum because size() - 3 would wrap round for an input of under three bytes.
    for (std::size_t at = 0; at + kShortestMatch <= bytes.size(); ++at) {
        // Positions inside a match are entered too, so that later matches can refer to them.
        const std::size_t earlier = std::exchange(lastSeen[HashAt(bytes, at)], at);
        const std::size_t length = at < written ? 0 : MatchLength(bytes, earlier, at);
        if (length < kShortestMatch) continue;
        // For "aaaaaa" the literal "a" goes out first, then a match of length 5 at distance 1: the
        // bytes 00 61 60 00.
        PutRuns(block, bytes.substr(written, at - written));
        PutMatch(block, at - earlier, length);
        written = at + length;
    }
    PutRuns(block, bytes.substr(written));
    return block;
}

std::string Decompress(std::string_view block) {
    std::size_t at = 0;
    const auto next = [&]() -> std::size_t {
        if (at == block.size()) throw std::invalid_argument("not LZF: cut off");
        return static_cast<unsigned char>(block[at++]);
    };
    std::string bytes;
    while (at < block.size()) {
        const std::size_t control = next();
        if (control < kLongestRun) {
            for (std::size_t i = 0; i <= control; ++i) bytes += static_cast<char>(next());
            continue;
        }
        // The extra length byte comes before the low distance byte, so these two statements can't
        // change places.
        const std::size_t length = 2 + (control >> 5 == kLongCode ? kLongCode + next() : control >> 5);
        const std::size_t distance = 1 + ((control & 31) << 8 | next());
        if (distance > bytes.size()) throw std::invalid_argument("not LZF: refers to before the start");
        // Copied byte by byte, since with a distance below the length the source includes bytes
        // that this loop has just added.
        for (std::size_t i = 0; i < length; ++i) bytes += bytes[bytes.size() - distance];
    }
    return bytes;
}

}  // namespace Lzf
