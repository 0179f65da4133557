#pragma once
#include <string_view>

#include "game/common/colors.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
}
namespace game {

// What the player has, beside what something asks for.
void DrawStamina(morvo::Graphics& g, std::string_view stamina, int x, int y, int anchor = kTopLeft,
                 bool enough = true);
void DrawStaminaBox(morvo::Graphics& g, std::string_view stamina, int x, int y, int w, int h,
                    int borderColor, int color, bool enough = true);
// `pic`: the pictograph of the kind of coin, as texts name it.
void DrawCoinDepositBox(morvo::Graphics& g, int x, int y, std::string_view pic, int deposit);

void DrawFukidashiMini(morvo::Graphics& g, std::string_view text, int x, int y,
                       int color = AppData::ColorBlack);

}  // namespace game
