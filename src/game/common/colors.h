/*
 * Packs colour channels into one signed number at compile time and names the results. The
 * constants form two families, DEF_ and Color, whose equally named colours often differ, so one
 * can't simply replace the other.
 */
#pragma once
#include <algorithm>
#include <cstdint>

#include "game/game.h"

// The colours of the interface, packed as 0xAARRGGBB.
namespace game::AppData {

// The shifts are done unsigned because an alpha of 255 in the top byte doesn't fit into a positive
// int32_t. Opaque colours are therefore negative numbers: white is 0xFFFFFFFF, or −1. Channels are
// not limited here and must be 0 to 255; a green of 256 would set the lowest bit of red.
constexpr int32_t Rgb(int r, int g, int b, int a = 255) {
    return static_cast<int32_t>(uint32_t(a) << 24 | uint32_t(r) << 16 | uint32_t(g) << 8 |
                                uint32_t(b));
}

// Brightens each channel up to 255: DEF_COLOR_ORANGE with 20 added to all three becomes 255, 180,
// 107. The result is always opaque, whatever alpha `color` had. Only the upper end is limited, so
// a negative amount must not take a channel below 0.
constexpr int32_t AddColor(int32_t color, int r, int g, int b) {
    // The mask also removes the sign bits that shifting a negative colour brings in.
    auto more = [&](int shift, int add) { return std::min((color >> shift & 255) + add, 255); };
    return Rgb(more(16, r), more(8, g), more(0, b));
}

// A soft black, 0xFF1E1E1E. Full black is COLOR_COMMAND_TEXT.
inline constexpr int32_t DEF_COLOR_BLACK = Rgb(30, 30, 30);
inline constexpr int32_t DEF_COLOR_WHITE = Rgb(255, 255, 255);
inline constexpr int32_t DEF_COLOR_BROWN = Rgb(80, 39, 39);
inline constexpr int32_t DEF_COLOR_BROWN2 = Rgb(72, 64, 0);
inline constexpr int32_t DEF_COLOR_LIGHT_BROWN = Rgb(125, 100, 22);
inline constexpr int32_t DEF_COLOR_DARK_AQUA = Rgb(75, 124, 127);
// The only constant here that isn't opaque: 234 of 255 is about 92 percent. AddColor would make it
// opaque.
inline constexpr int32_t DEF_COLOR_AQUA = Rgb(48, 158, 253, 234);
inline constexpr int32_t DEF_COLOR_LIGHT_AQUA = Rgb(152, 212, 255);
inline constexpr int32_t DEF_COLOR_DEEP_BLUE = Rgb(18, 107, 169);
// The numbers of the grays don't follow their brightness: the first three rise from 152 to 203,
// then GRAY4 to GRAY6 fall from 102 to 54.
inline constexpr int32_t DEF_COLOR_GRAY = Rgb(152, 152, 152);
inline constexpr int32_t DEF_COLOR_GRAY2 = Rgb(176, 174, 176);
inline constexpr int32_t DEF_COLOR_GRAY3 = Rgb(203, 203, 203);
inline constexpr int32_t DEF_COLOR_GRAY4 = Rgb(102, 102, 102);
inline constexpr int32_t DEF_COLOR_GRAY5 = Rgb(68, 68, 68);
inline constexpr int32_t DEF_COLOR_GRAY6 = Rgb(54, 54, 54);
inline constexpr int32_t DEF_COLOR_LIGHT_GRAY = Rgb(214, 212, 210);
inline constexpr int32_t DEF_COLOR_DARK_GRAY = Rgb(84, 86, 86);
inline constexpr int32_t DEF_COLOR_DARK_BLUE = Rgb(31, 123, 220);
inline constexpr int32_t DEF_COLOR_ORANGE = Rgb(255, 160, 87);
inline constexpr int32_t DEF_COLOR_LIGHT_BEIGE = Rgb(255, 244, 214);
inline constexpr int32_t DEF_COLOR_GREEN = Rgb(121, 215, 0);
inline constexpr int32_t DEF_COLOR_YELLOW_GREEN = Rgb(228, 255, 17);
inline constexpr int32_t DEF_COLOR_BLUE = Rgb(0, 82, 247);
inline constexpr int32_t DEF_COLOR_BLUE2 = Rgb(23, 98, 255);
inline constexpr int32_t DEF_COLOR_BLUE3 = Rgb(17, 156, 255);
inline constexpr int32_t DEF_COLOR_BLUE4 = Rgb(81, 173, 245);
inline constexpr int32_t DEF_COLOR_PALE_BLUE = Rgb(193, 227, 245);
inline constexpr int32_t DEF_COLOR_PALE_BLUE2 = Rgb(194, 240, 255);
inline constexpr int32_t DEF_COLOR_PALE_BLUE3 = Rgb(150, 204, 255);
inline constexpr int32_t DEF_COLOR_INDIGO = Rgb(50, 94, 153);
inline constexpr int32_t DEF_COLOR_INDIGO2 = Rgb(36, 95, 145);
inline constexpr int32_t DEF_DEEP_GREEN = Rgb(16, 133, 75);
inline constexpr int32_t DEF_COLOR_RED = Rgb(255, 0, 0);
inline constexpr int32_t DEF_COLOR_RED2 = Rgb(227, 0, 0);
inline constexpr int32_t DEF_COLOR_DARK_RED = Rgb(128, 0, 0);
// A pale yellow because of its blue part of 142. DEF_COLOR_YELLOW3 is much closer to full yellow.
inline constexpr int32_t DEF_COLOR_YELLOW = Rgb(255, 254, 142);
inline constexpr int32_t DEF_COLOR_YELLOW2 = Rgb(230, 222, 42);
inline constexpr int32_t DEF_COLOR_YELLOW3 = Rgb(246, 243, 0);
inline constexpr int32_t DEF_COLOR_DARK_YELLOW = Rgb(123, 121, 0);
inline constexpr int32_t DEF_CURSOR_COLOR = Rgb(163, 255, 63);
inline constexpr int32_t DEF_CHARA_SHADOW_COLOR = Rgb(28, 58, 91);
// Has the same value as DEF_COLOR_GRAY2 but is not tied to it, so a change to one leaves the other
// as it is.
inline constexpr int32_t DEF_CHARA_LIGHT_SHADOW_COLOR = Rgb(176, 174, 176);
// The scroll bar's parts are written in hexadecimal: 0x4F, 0x30, 0x40 is 79, 48, 64. The bar and
// its knob have the same border colour, which is set twice.
inline constexpr int32_t DEF_SCROLL_BAR_BORDER_COLOR = Rgb(0x4F, 0x30, 0x40);
inline constexpr int32_t DEF_SCROLL_BAR_BG_COLOR = Rgb(0xCF, 0x9D, 0x60);
inline constexpr int32_t DEF_SCROLL_BAR_KNOB_BORDER_COLOR = Rgb(0x4F, 0x30, 0x40);
inline constexpr int32_t DEF_SCROLL_BAR_KNOB_BG_COLOR = Rgb(0xF8, 0xD2, 0x56);
inline constexpr int32_t COLOR_COMMAND_BG = Rgb(241, 255, 119);
inline constexpr int32_t COLOR_COMMAND_TEXT = Rgb(0, 0, 0);

// The second family begins here. Its black is 50 per channel where DEF_COLOR_BLACK has 30; white
// is the same in both.
inline constexpr int32_t ColorBlack = Rgb(50, 50, 50);
inline constexpr int32_t ColorWhite = Rgb(255, 255, 255);
inline constexpr int32_t ColorDarkGray = Rgb(96, 96, 96);
inline constexpr int32_t ColorGray = Rgb(128, 128, 128);
inline constexpr int32_t ColorLightGray = Rgb(154, 154, 154);
inline constexpr int32_t ColorBlue = Rgb(0, 60, 255);
inline constexpr int32_t ColorLightBlue = Rgb(98, 205, 255);
inline constexpr int32_t ColorRed = Rgb(255, 0, 60);
inline constexpr int32_t ColorYellow = Rgb(255, 255, 0);
inline constexpr int32_t ColorBrown = Rgb(67, 27, 8);
inline constexpr int32_t ColorLightBrown = Rgb(211, 202, 134);
inline constexpr int32_t ColorGold = Rgb(210, 170, 30);
inline constexpr int32_t ColorSilver = Rgb(140, 140, 140);
inline constexpr int32_t ColorLightSilver = Rgb(168, 175, 182);
inline constexpr int32_t ColorOrange = Rgb(255, 128, 60);
// Full cyan and opaque, unlike the bluer DEF_COLOR_AQUA.
inline constexpr int32_t ColorAqua = Rgb(0, 255, 255);
inline constexpr int32_t ColorGreen = Rgb(0, 255, 0);

}  // namespace game::AppData
