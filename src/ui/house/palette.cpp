/*
 * Each role of text is a format and a colour, and most are variations on Title or Name. OutOf
 * instead writes size and colour tags into the string itself, so its label must read rich text,
 * which Name switches off.
 */
#include "ui/house/palette.h"

namespace house::type {

TextStyle Title(float size) {
    return {{.font = "Display", .size = size, .fit = TextFit::Line, .smallestSize = 30, .lineSpacing = 1.05f},
            color::OnPaper};
}

TextStyle Number(float size) { return Title(size); }

TextStyle Body(float size) {
    return {{.font = "Text", .size = size, .fit = TextFit::Block, .smallestSize = 28, .evenLines = true},
            color::OnPaper};
}

TextStyle Name(float size) {
    return {
        {.font = "Name", .size = size, .fit = TextFit::Line, .smallestSize = 28, .lineSpacing = 1, .richText = false},
        color::OnPaper};
}

TextStyle Caption() { return Name(28).Colored(color::OnPaperSoft); }

TextStyle OnBar(float size) { return Outlined(size, Color::Hex(0x051820), Color::White()); }

TextStyle Outlined(float size, Color lip, Color breath) {
    return {Title(size).format, Color::White(), Shading::Down(Color::White(), breath), {0.075f, lip}};
}

std::string OutOf(int value, int limit, float size, Color soft) {
    const auto byte = [](float channel) { return static_cast<int>(std::lround(channel * 255)); };
    // At size 76 the limit is written at 46 (45.6 rounded); at 40 it would be 24, and is raised to
    // 30.
    const float small = std::max(std::round(size * 0.6f), 30.0f);
    return Format("{0}<size={1}><color=#{2:X2}{3:X2}{4:X2}>/{5}</color></size>", value, small, byte(soft.r),
                  byte(soft.g), byte(soft.b), limit);
}

}  // namespace house::type
