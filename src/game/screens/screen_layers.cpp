#include "game/screens/screen_layers.h"

#include <algorithm>

#include "game/common/window_types.h"
#include "game/screens/screen_table.h"

namespace game {
namespace {

AppData::WindowType Window(int type) {
    return type < 0 ? AppData::WINDOW_NONE : kScreenRows[type].window;
}
bool IsFull(int type) { return Window(type) == AppData::WINDOW_FULL; }

// Small enough to leave the screen below in sight.
bool IsNotice(int type) {
    return type == TYPE_TALK || type == TYPE_DIALOG || type == TYPE_EVENT ||
           type == TYPE_MESSAGE_BOX || type == TYPE_MESSAGE_BELT;
}

}  // namespace

ScreenLayer LayerOf(std::span<const int> types, int index) {
    constexpr ScreenLayer kNotDrawn = {.drawn = false};
    int type = types[index], top = types.back();
    auto below = types.first(index), above = types.subspan(index + 1);
    bool isTop = above.empty(), topIsScreen = top >= 0;
    bool overFull = std::ranges::any_of(below, IsFull);

    if (std::ranges::any_of(above, IsFull)) return kNotDrawn;
    ScreenLayer layer;
    if (Window(type) == AppData::WINDOW_BASE && !isTop) {
        if (std::ranges::any_of(above,
                                [](int other) { return Window(other) == AppData::WINDOW_BASE; }))
            return kNotDrawn;
        layer.curtain = top == TYPE_RESIDENT_MENU && overFull;
    }
    if (IsFull(type)) {
        if (!isTop && topIsScreen && !IsNotice(top)) return kNotDrawn;
    } else if (overFull && type != TYPE_RESIDENT_MENU) {
        layer.curtain |= isTop ? !IsNotice(type) : topIsScreen && IsNotice(top);
    }
    layer.dimmed = type != TYPE_CAMERA_MOVE &&
                   std::ranges::count_if(types, [](int other) { return other != kOtherForm; }) >= 2;
    return layer;
}

}  // namespace game
