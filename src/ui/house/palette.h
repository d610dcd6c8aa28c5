#pragma once

#include "engine/core.h"
#include "engine/text/text_style.h"

// Every colour has one meaning, and is used for nothing else.
namespace house::color {

// What costs the player: hearts, points, danger.
constexpr Color Red = Color::Hex(0xE8304F), RedLight = Color::Hex(0xF7596B), RedDeep = Color::Hex(0xA5122F);
constexpr Color RedOnPaper = Color::Hex(0xC21E40);
// The one way forward.
constexpr Color Green = Color::Hex(0x3F9E41), GreenLight = Color::Hex(0x93D655), GreenLip = Color::Hex(0x1F6230);
// What is worth something.
constexpr Color Gold = Color::Hex(0xFFC94A), GoldLight = Color::Hex(0xFFE391), GoldDeep = Color::Hex(0xF2A02C);
constexpr Color OnGold = Color::Hex(0x7A3A0E);
// Gems.
constexpr Color Lilac = Color::Hex(0x8350DB), LilacLight = Color::Hex(0xB48CFA);
// Card backs, ribbons, rare and royal things.
constexpr Color Mulberry = Color::Hex(0x7A2A62), MulberryDeep = Color::Hex(0x3D1139);

// Cream paper asks or tells; night paper is always there.
constexpr Color Paper = Color::Hex(0xFFF6E3), PaperTop = Color::Hex(0xFFFBF1), PaperLine = Color::Hex(0xE3BE84);
constexpr Color PaperEdge = Color::Hex(0xC99A58);
constexpr Color OnPaper = Color::Hex(0x4A2A1A), OnPaperSoft = Color::Hex(0x8A6A44);
constexpr Color Night = Color::Hex(0x0F3646), OnNight = Paper, OnNightSoft = Color::Hex(0x9CC7C6);

constexpr Color Ink = Color::Hex(0x04131B);
constexpr Color Fade = Ink.WithAlpha(0.62f);
constexpr Color Disabled = Color::Hex(0x5C7178);
// Multiplied into a locked tile, and into a card that can't be played.
constexpr Color Locked = Color::Hex(0x8FA6B0), MoonShadow = Color::Hex(0x708B9B);
constexpr Color Places[] = {Gold, Color::Hex(0xDCE5E2), Color::Hex(0xE5A673), Color::Hex(0x7DB5B2)};

}  // namespace house::color

// The roles of text: centred, brown for paper, shrinking to fit. Vary one by `type::Name(31).Colored(color::OnNight)`
// or `.Aligned(anchor::Left)`.
namespace house::type {

TextStyle Title(float size = 104);  // 76 for an instruction's first line, 66 on tiles, 46 on narrow ones
TextStyle Number(float size = 76);  // 38 on the table
TextStyle Body(float size = 40);    // sentences, in lines of even length; 32 on tiles
TextStyle Name(float size = 44);    // 31 on the table; whatever a player has typed, so without tags
TextStyle Caption();                // column heads, written in capitals
TextStyle OnBar(float size = 30);   // white, with a dark outline
// White for coloured ground: outlined in its lip's colour, fading down to a breath of its own.
TextStyle Outlined(float size, Color lip, Color breath = Color::Hex(0xFFE9D2));

// "12" with a smaller, softer "/50" behind it, for a label of that size.
std::string OutOf(int value, int limit, float size, Color soft = color::OnPaperSoft);

}  // namespace house::type
