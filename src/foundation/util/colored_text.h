#pragma once

#include <string>

#include "engine/core.h"

// In capitals: "FF8000" and "FF8000FF".
std::string HexRgb(Color color);
std::string HexRgba(Color color);

// A text in a label's colour markup.
class ColoredText {
public:
    ColoredText(std::string plainText, Color color) : plainText(std::move(plainText)), color(color) {}

    const std::string& Text() const;  // built once
    std::string GetColoredText() const;

private:
    std::string plainText;
    Color color;
    mutable std::string coloredText;
};
