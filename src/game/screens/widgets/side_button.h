#pragma once
#include <string_view>

#include "base/rect.h"
#include "game/game.h"
#include "game/view/touch_kind.h"

namespace morvo {
class Graphics;
}
namespace game {

// Round buttons around a full window, in its coordinates. They are in rows above and below it, or
// in columns at its sides if the view is wide.
enum class Side { Before, Behind };
morvo::Rect SidePlace(Side side, int place);  // places count from 0

void DrawSideButton(morvo::Graphics& g, std::string_view text, Side side, int place, int number,
                    int valueType = VALUE_BUTTON);

}  // namespace game
