#pragma once
#include <string>
#include <string_view>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

std::string WidenKatakana(std::string_view text);  // "ﾊﾟｲ" becomes "パイ"
// With an outline, half-width katakana run into each other. This widens them if the text still
// fits.
std::string WidenKatakana(const Graphics& g, const std::string& text, int width);

}  // namespace game
