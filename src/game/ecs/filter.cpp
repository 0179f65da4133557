/*
 * Gives a filter its text and its hash, both taken from the three lists that And, Or and Nor fill.
 */
#include "game/ecs/filter.h"

#include <fmt/ranges.h>

#include <span>

namespace game {

std::string ComponentFilter::ToString() const {
    std::string text;
    auto add = [&](const char* name, const Types& types) {
        // A list set without types has count 0 and still prints, as "And()".
        if (types.count < 0) return;
        fmt::format_to(std::back_inserter(text), "{}{}({})", text.empty() ? "" : ".", name,
                       fmt::join(std::span(types.ids).first(size_t(types.count)), ", "));
    };
    add("And", and_);
    add("Or", or_);
    add("Nor", nor_);
    return text;
}

size_t ComponentFilter::Hash() const {
    // Only the masks count here, so filters whose types differ just in order collide, and
    // operator== tells them apart.
    return size_t((and_.mask * 31 + or_.mask) * 31 + nor_.mask) * 0x9E3779B97F4A7C15u >> 32;
}

}  // namespace game
