/*
 * Translates planned actions into commands in an entity's script queue, which RunCommands carries
 * out later, and answers questions about getting to a facility. The order of the words in each
 * command must match what the functions in ops.cpp read, so both have to be changed together.
 */
#include "game/ai/plan.h"

#include <algorithm>
#include <cmath>

#include "base/bit_util.h"
#include "game/ai/fight.h"
#include "game/combat/define.h"
#include "game/data/balloon_flags.h"
#include "game/data/equip_data.h"
#include "game/data/skill_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"

namespace game {

Plan::Plan(Entity& e) : entity_(e), ai_(e.ai()) {}

Plan Plan::First(Entity& e) {
    Plan plan(e);
    plan.at_ = 0;
    return plan;
}

Plan& Plan::Add(const Command& command) {
    // at_ moves on with each insertion, so commands given to First(e) stand before the older ones
    // but in the order they were written.
    if (at_ < 0)
        ai_.scripts.push_back(command);
    else
        ai_.scripts.insert(ai_.scripts.begin() + at_++, command);
    return *this;
}

Plan& Plan::Walk(Location cell) {
    const MapComponent& map = entity_.world().map();
    return WalkTo(cell.x * map.stepX, cell.y * map.stepZ);
}
Plan& Plan::WalkTo(int x, int z) { return Add({SCR_MOVE_ROUTE, x, z, 0, 0, 1}); }
Plan& Plan::WalkToUse(const Entity& facility) {
    Vector3 place = FacilitySystem::GetUserPosition(facility);
    return WalkTo(int(place.x), int(place.z));
}
Plan& Plan::Storm(Location cell) {
    const MapComponent& map = entity_.world().map();
    return Add({SCR_MOVE_ATTACK_ROUTE, cell.x * map.stepX, cell.y * map.stepZ, 0, 0, 1});
}
Plan& Plan::Straight(int x, int z, int rapid) { return Add({SCR_MOVE, x, z, rapid}); }

Plan& Plan::Skill(Entity* opponent, const SkillData& skill) {
    // A missing or dead opponent is stored as −1. The id is kept instead of a pointer because the
    // opponent may vanish before the skill is used.
    auto [high, low] = BitUtil::Split(IsAlive(opponent) ? opponent->id() : int64_t{-1});
    // A series gets one interval per blow and then a swing's length to finish: three blows take 3
    // intervals + kSwing. A single blow takes only kSwing.
    int quick = skill.count > 1 ? skill.count * Define::SKILL_CONTINUITY_ATTACK_INTERVAL : 0;
    int length = quick + Ai::kSwing;
    return Add({SCR_SKILL, high, low, skill.id, 0, length, 0});
}

Plan& Plan::EquipExp(const EquipData& piece, int exp) {
    return Add({SCR_EQUIP_EXP, 0, piece.id, exp, exp / 5 + 35});
}

Plan& Plan::Say(BalloonFlags balloon) {
    auto [high, low] = BitUtil::Split(int64_t(balloon));
    return Add({SCR_FUKIDASHI, high, low});
}

// Measured on the ground; the height does not count.
static float DistanceFrom(const Entity& e, const Entity& facility) {
    Vector3 place = FacilitySystem::GetUserPosition(facility);
    const PositionComponent& p = e.position();
    return std::hypot(p.x - place.x, p.z - place.z);
}
bool HasWayToUse(const Entity& e, const Entity& facility) {
    const MapComponent& map = e.world().map();
    Vector3 place = FacilitySystem::GetUserPosition(facility);
    Location seat{int(place.x) / map.stepX, int(place.z) / map.stepZ};
    // Someone already in the right cell needs no path, so an empty one must not count as a failure
    // there.
    return At(e) == seat || !e.world().system<PathFindingSystem>().FindPath(At(e), seat).empty();
}
bool HasReached(const Entity& e, const Entity& facility) {
    return DistanceFrom(e, facility) < float(e.world().map().stepX);
}
bool IsOutOfPlace(const Entity& e, const Entity& facility) {
    constexpr float kStep = 6;
    Location at = At(e);
    // Standing on the facility's land is not enough: up to 6 units from the user's place still
    // count as being there.
    return MapSystem::GetMapChip(e.world(), at.x, at.y, true) == &facility &&
           DistanceFrom(e, facility) > kStep;
}

bool IsStuckIn(const AIComponent& ai, std::initializer_list<int> phases) {
    return ai.scripts.empty() && std::ranges::find(phases, ai.phase) != phases.end();
}

}  // namespace game
