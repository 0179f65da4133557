/*
 * Builds a choice of entities from up to three lists of component types and tests it against the
 * bits of the components present. Each list keeps its types twice: as a mask for the tests, and as
 * ids in the order given, which equality and the text need. Calls can be chained, and the
 * functions in namespace Filter begin such a chain with an empty filter.
 */
#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <span>
#include <stdexcept>
#include <string>

#include "game/ecs/component_type.h"

namespace game {

// Selects entities by their components: `Filter::And(Cell, Position).Nor(Invisible)`. Filters with
// the same lists in the same order are equal and share their subset.
class ComponentFilter {
  public:
    template <class... Type>
    constexpr ComponentFilter& And(Type... types) {
        return and_.Set(types...), *this;
    }
    template <class... Type>
    constexpr ComponentFilter& Or(Type... types) {
        return or_.Set(types...), *this;
    }
    template <class... Type>
    constexpr ComponentFilter& Nor(Type... types) {
        return nor_.Set(types...), *this;
    }

    // A mask of 0 passes the And and Nor tests by itself, but Or has to let it through explicitly.
    // With And(0, 2).Nor(1), the components 0b101 match and 0b111 do not.
    constexpr bool Matches(uint64_t components) const {
        return (components & and_.mask) == and_.mask && (!or_.mask || components & or_.mask) &&
               !(components & nor_.mask);
    }
    // Nor is left out, since a type that some entities of a group have does not rule out the
    // others.
    constexpr bool MayMatchAny(uint64_t components) const {  // any entity of such a group
        return (components & and_.mask) == and_.mask && (!or_.mask || components & or_.mask);
    }
    std::span<const int8_t> andTypes() const {
        return {and_.ids.data(), size_t(std::max<int>(and_.count, 0))};
    }
    constexpr uint64_t mask() const { return and_.mask | or_.mask | nor_.mask; }
    bool operator==(const ComponentFilter&) const = default;
    size_t Hash() const;
    std::string ToString() const;  // And(5, 0).Nor(30)

  private:
    struct Types {
        uint64_t mask = 0;
        int8_t count = -1;  // −1: not used
        std::array<int8_t, 15> ids{};
        bool operator==(const Types&) const = default;

        // Replaces the list, so a second And() drops the types of the first. Set(5, 0) gives count
        // 2, ids 5 and 0, and mask 0b100001. A type must be below 64, the width of the mask.
        template <class... Type>
        constexpr void Set(Type... types) {
            static_assert(sizeof...(types) <= 15);
            *this = {0, 0, {}};
            ((ids[count++] = int8_t(types), mask |= uint64_t(1) << types), ...);
        }
    };
    Types and_, or_, nor_;
};

namespace Filter {
template <class... Type>
constexpr ComponentFilter And(Type... types) {
    return ComponentFilter().And(types...);
}
template <class... Type>
constexpr ComponentFilter Or(Type... types) {
    return ComponentFilter().Or(types...);
}
template <class... Type>
constexpr ComponentFilter Nor(Type... types) {
    return ComponentFilter().Nor(types...);
}
}  // namespace Filter

}  // namespace game
