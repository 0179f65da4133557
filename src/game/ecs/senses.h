#pragma once
#include <climits>
#include <cstdlib>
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
// In a cave, a mine or the hall. Whoever is in a tent is hidden, too, but outside.
bool IsInside(const Entity& e);
std::optional<morvo::Location> FindSpotToStroll(const Entity& e);  // a few steps away (stroll.cpp)

// The nearest thing that fits, within reach. If several are equally near, the first one. Null:
// none. `things` is a list, or a subset whose filter begins with Cell.
template <class Things, class Fits = bool (*)(Entity&)>
Entity* Nearest(
    Things&& things, morvo::Location to, int reach,
    const Fits& fits = [](Entity&) { return true; }) {
    Entity* nearest = nullptr;
    int best = reach == INT_MAX ? reach : reach + 1;
    auto look = [&](Entity& thing, const CellComponent& cell) {
        int distance = Distance({cell.xi, cell.yi}, to);
        if (distance < best && fits(thing)) best = distance, nearest = &thing;
    };
    if constexpr (requires { things.Each(look); })
        things.Each(look);
    else
        for (Entity* thing : things)
            if (IsAlive(thing)) look(*thing, thing->cell());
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
