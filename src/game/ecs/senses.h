#pragma once
#include <climits>
#include <cstdlib>
#include <functional>
#include <optional>

#include "base/coordinate.h"
#include "game/ecs/blackboard.h"
#include "game/ecs/components/cell_component.h"
#include "game/game.h"

namespace game {
class World;
struct SkillData;

// What a character can find out about the world around it.
inline morvo::Location At(const Entity& e) {  // its cell
    const CellComponent& cell = e.cell();
    return {cell.xi, cell.yi};
}
inline int Distance(morvo::Location a, morvo::Location b) {
    return std::abs(a.x - b.x) + std::abs(a.y - b.y);
}
int Distance(const Entity& a, const Entity& b);
std::optional<morvo::Location> FindSpotToStroll(const Entity& e);  // a few steps away (stroll.cpp)

// The nearest thing that fits, within reach. If several are equally near, the first one. Null:
// none.
template <class Things>
Entity* Nearest(Things&& things, morvo::Location to, int reach,
                const std::function<bool(Entity&)>& fits = {}) {
    Entity* nearest = nullptr;
    int best = reach == INT_MAX ? reach : reach + 1;
    for (auto&& thing : things) {
        Entity* entity = nullptr;
        if constexpr (std::is_pointer_v<std::remove_cvref_t<decltype(thing)>>)
            entity = thing;
        else
            entity = &thing;
        if (!IsAlive(entity) || Distance(At(*entity), to) >= best || (fits && !fits(*entity)))
            continue;
        best = Distance(At(*entity), to);
        nearest = entity;
    }
    return nearest;
}

Entity* Recall(const Entity& e, BKL key);  // null: forgotten or dead
void Remember(Entity& e, BKL key, const Entity& whom);
// Whether a step leads into the mist. The ground there can be walked on, but the character would be
// invisible.
bool EntersMist(World& world, morvo::Location from, morvo::Location to);
bool InvitesToStroll(World& world, morvo::Location cell);  // the owner of the land does not matter
const SkillData* FindSkill(const Entity& e, int type);     // the first one of this type
bool HasSkill(const Entity& e, int type);

}  // namespace game
