/*
 * Builds the options of touch areas, ranks areas that compete for a touch, and turns touch events
 * into readable text.
 */
#include "app/touch.h"

#include <fmt/format.h>

namespace morvo {

TouchOption TouchOption::Create(ShortList args, int flag) {
    TouchOption option;
    option.args = args;
    option.flag = flag;
    return option;
}

TouchOption TouchOption::Create(int flag) { return Create(ShortList(), flag); }

TouchOption TouchOption::Drag(int gridX, int gridY, int flag) {
    TouchOption option = Create(flag);
    option.dragGridW = float(gridX);
    option.dragGridH = float(gridY);
    return option;
}

TouchOption TouchOption::Drag(int x, int y, int w, int h, int xcells, int ycells, int flag) {
    TouchOption option = Create(flag);
    option.dragCell = {x, y, w, h, xcells, ycells};
    return option;
}

// The flags are tested from the highest rank down, so a flag value of 6 (4 and 2 together) gives
// 2. Without a rank flag an area gets 1, or -10 if it belongs to a picture, which is below even
// the 0 of FLAG_MIN_PRIORITY.
int TouchComponent::GetPriority() const {
    if (option.flag & TouchOption::FLAG_TOP_PRIORITY) return 3;
    if (option.flag & TouchOption::FLAG_MAX_PRIORITY) return 2;
    if (option.flag & TouchOption::FLAG_MIN_PRIORITY) return 0;
    return hasCount < 1 ? 1 : -10;
}

std::string TouchEvent::ToString() const {
    // Indexed by the event type, so the order must match TouchEvent::Type from 0 to 10. Type 11
    // lies past the end and prints as NONE[11].
    static constexpr const char* NAMES[] = {
        "TYPE_DOWN", "TYPE_UP",   "TYPE_ENTER",     "TYPE_LEAVE",     "TYPE_MOVE",  "TYPE_CLICK",
        "TYPE_LOST", "TYPE_DRAG", "TYPE_GRID_DRAG", "TYPE_CELL_DRAG", "TYPE_CANCEL"};
    std::string name = type == TYPE_ON                             ? "TYPE_ON"
                       : type >= 0 && type < int(std::size(NAMES)) ? NAMES[type]
                                                                   : fmt::format("NONE[{}]", type);
    if (!component) return fmt::format("TouchEvent:{}", name);
    return fmt::format("TouchEvent:{} ({},{})", name, component->id, component->value);
}

}  // namespace morvo
