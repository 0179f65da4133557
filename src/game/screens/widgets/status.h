#pragma once
#include <string_view>

#include "game/common/colors.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
}
namespace game {

// The amounts that the player has, for screens with a price.
void DrawStamina(morvo::Graphics& g, std::string_view stamina, int x, int y, int anchor = kTopLeft,
                 bool enough = true);
void DrawStaminaBox(morvo::Graphics& g, std::string_view stamina, int x, int y, int w, int h,
                    int borderColor, int color, bool enough = true);
// `pic` is the icon of the coin, with its name in text tags.
void DrawCoinDepositBox(morvo::Graphics& g, int x, int y, std::string_view pic, int deposit);

void DrawFukidashiMini(morvo::Graphics& g, std::string_view text, int x, int y,
                       int color = AppData::ColorBlack);

}  // namespace game
