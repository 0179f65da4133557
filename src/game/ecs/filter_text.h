/*
 * Puts names in place of the numbers in a filter's text; this works because its only digits are
 * type ids.
 */
#pragma once
#include <cctype>
#include <cstdlib>
#include <span>
#include <string>

#include "game/ecs/filter.h"

namespace game {

// "And(Cell, Position).Nor(Invisible)", with a name for each type of component
inline std::string ToString(const ComponentFilter& filter,
                            std::span<const char* const> componentNames = ComponentType::Names) {
    std::string text, numbers = filter.ToString();
    for (const char* at = numbers.c_str(); *at;) {
        if (!std::isdigit(*at)) {
            text += *at++;
            continue;
        }
        char* end = nullptr;
        // strtoul() takes all digits at once, so 30 is one index, not 3 and 0. The names must
        // reach that far.
        text += componentNames[std::strtoul(at, &end, 10)];
        at = end;
    }
    return text;
}

}  // namespace game
