/*
 * Decides which state of a character may follow another. A table built at compile time holds a
 * 64-bit set of allowed successors for each state, so a lookup is one shift and one mask. The
 * check for an entity asks this table about its current, priority and next state.
 */
#include "game/data/state_table.h"

#include <array>
#include <cstdint>
#include <stdexcept>

#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/human_component.h"

namespace game {
namespace {

using H = HumanComponent;
using States = uint64_t;  // one bit each

constexpr States Only(std::initializer_list<int> states) {
    States all = 0;
    for (int state : states) all |= States(1) << state;
    return all;
}
// Sets the bits from first to last, both included: From(1, 3) is 16 - 2 = 14. Shifting 2 by last,
// instead of 1 by last + 1, stays defined even for bit 63.
constexpr States From(int first, int last) { return (States(2) << last) - (States(1) << first); }

constexpr States kAny = From(0, H::STATE_END - 1);
constexpr States kOrders = Only(
    {H::STATE_THINKING, H::STATE_EXPLORE, H::STATE_LOOKOUT, H::STATE_TRANSPORT, H::STATE_MINING});
// Ranges follow the order of the enum in HumanComponent, so a state moved or inserted there can
// change them.
constexpr States kRest = From(H::STATE_RESEARCHING, H::STATE_RAIDING);

// What may follow. Work is left only for thinking; walks and errands give way to orders, too.
constexpr auto kNext = [] {
    std::array<States, H::STATE_END> next;
    // The default for states that are not set below: they lead to thinking only.
    next.fill(Only({H::STATE_THINKING}));
    // Replaces the whole set, so a state named in two calls would keep only the last one.
    auto set = [&](std::initializer_list<int> states, States allowed) {
        for (int state : states) next[state] = allowed;
    };
    set({H::STATE_THINKING, H::STATE_WANDER, H::STATE_WASTELAND_RESTORING, H::STATE_SCOUTING,
         H::STATE_REPAIRING, H::STATE_USE_OUTDOOR_FACILITY, H::STATE_DELETE, H::STATE_SHOPPING},
        kAny);
    set({H::STATE_GATHER}, kOrders | kRest | Only({H::STATE_WANDER, H::STATE_GATHER}));
    set({H::STATE_LIFT}, (kOrders | kRest) & ~Only({H::STATE_WELCOMING}));
    set({H::STATE_GO_HOME, H::STATE_SLEEP, H::STATE_GO_TOWN}, kOrders | kRest);
    set({H::STATE_CRAFTING, H::STATE_BATTLE, H::STATE_CONSTRUCT, H::STATE_GO_GATE,
         H::STATE_VISIT_TOWN, H::STATE_RETURN_EXIT, H::STATE_SUPPLY_MATERIAL, H::STATE_DESTROYING,
         H::STATE_CATPTURE_ANIMAL, H::STATE_USE_FURNITURE, H::STATE_RECOVERY, H::STATE_FARMING,
         H::STATE_TREASURE_ANALYSING, H::STATE_BREEDING},
        Only({H::STATE_THINKING, H::STATE_DELETE}));
    set({H::STATE_EXPLORE},
        Only({H::STATE_THINKING}) | From(H::STATE_CONQUERING, H::STATE_SHOPPING));
    set({H::STATE_WELCOMING},
        Only({H::STATE_THINKING, H::STATE_WELCOMING}) | From(H::STATE_DELETE, H::STATE_RAIDING));
    return next;
}();

}  // namespace

bool StateTable::CanChange(int srcState, int dstState) {
    if (srcState < 0 || srcState >= H::STATE_END || dstState < 0 || dstState >= H::STATE_END)
        throw std::out_of_range("no such state of a character");
    return kNext[srcState] >> dstState & 1;
}

bool StateTable::CanChange(const Entity& e, int state) {
    const AIComponent& ai = e.ai();
    // A single refusal is enough to forbid the change. The three fields must hold valid states, as
    // a value outside the enum throws.
    return CanChange(ai.state, state) && CanChange(ai.priorityState, state) &&
           CanChange(ai.nextState, state);
}

}  // namespace game
