/*
 * Turns colours into hexadecimal digits and label markup.
 */
#include "foundation/util/colored_text.h"

namespace {

// Clamping keeps a channel to two digits: 0.5 becomes 127.5, rounds to 128 and gives "80".
std::string Hex(float channel) { return Format("{0:X2}", std::lround(Clamp01(channel) * 255)); }

}  // namespace

std::string HexRgb(Color color) { return Hex(color.r) + Hex(color.g) + Hex(color.b); }
std::string HexRgba(Color color) { return HexRgb(color) + Hex(color.a); }

const std::string& ColoredText::Text() const {
    // Empty means not built yet; built markup holds at least its tags.
    if (coloredText.empty()) coloredText = GetColoredText();
    return coloredText;
}

std::string ColoredText::GetColoredText() const { return Format("<color=#{0}>{1}</color>", HexRgb(color), plainText); }
