/*
 * Passes one dark and two gold colours to a rectangle one pixel larger on each side; frames 0 to 7
 * use the lighter gold, 8 to 15 the darker.
 */
#include "game/view/chosen_frame.h"

#include "game/common/colors.h"
#include "graphics/graphics.h"
#include "graphics/shape.h"

namespace game {

void DrawChosenFrame(Graphics& g, const Rect& area, int frame) {
    constexpr int32_t kInk = AppData::Rgb(0x2B, 0x21, 0x39);
    constexpr int32_t kGold[] = {AppData::Rgb(0xF8, 0xD2, 0x56), AppData::Rgb(0xE0, 0x9C, 0x38)};
    int32_t gold = kGold[frame / 8 % 2];
    Shape::DrawRect(g, area.x - 1, area.y - 1, area.width + 2, area.height + 2, {kInk, gold, gold});
}

}  // namespace game
