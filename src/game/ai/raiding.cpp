/*
 * Runs a person's raiding state, from the choice of a point to the search of the cells there.
 * DecideRaid picks wild land in the ring around the town, stores it on the blackboard and changes
 * the state. UpdateRaiding then rents a mount if it can, travels to the point, queues the cells to
 * explore and takes them one at a time. When the queue is empty it chooses the next point and
 * enters the state again, or ends the raid if there is none. The skill events keep the flag that
 * IsCalledAway tests before a new cell is begun.
 */
#include "base/cell_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/craft.h"
#include "game/ai/duties.h"
#include "game/ai/fight.h"
#include "game/ai/gather.h"
#include "game/ai/journey.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/ai/route.h"
#include "game/ai/states.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/data/area_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/territory_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"

// Riders who protect the land around their town. They search it cell by cell and fight the monsters
// there.
namespace game {
namespace {

using Human = HumanComponent;

// ---- The land that they search

// A ring around all land of the town, as wide as the skill says: above, left, right, below.
std::vector<Rect> GetRectsAroundTown(const Entity& e) {
    const SkillData* skill = FindSkill(e, SkillData::TYPE_RAID);
    const Entity* town = Ai::TownOf(e);
    if (!skill || !IsAlive(town) || town->town().territoryChips.empty()) return {};
    int left = INT_MAX, top = INT_MAX, right = INT_MIN, bottom = INT_MIN, width = skill->value;
    for (const Entity* chip : town->town().territoryChips) {
        if (!IsAlive(chip)) continue;
        Rect land = TownSystem::GetTownAreaExpansionRect(*chip);
        left = std::min(left, land.x), top = std::min(top, land.y);
        right = std::max(right, land.Right() - 1), bottom = std::max(bottom, land.Bottom() - 1);
    }
    // With no living chip left is still INT_MAX, so there is no ring. right and bottom are
    // inclusive: land at x 10 to 19 and y 5 to 9 with width 3 gives across = 16 and down = 5,
    // hence {7, 2, 16, 3}, {7, 5, 3, 5}, {20, 5, 3, 5} and {7, 10, 16, 3}. The long sides own the
    // corners, so no cell lies in two of them.
    if (left > right) return {};
    int across = right - left + 2 * width + 1, down = bottom - top + 1;
    return {{left - width, top - width, across, width},
            {left - width, top, width, down},
            {right + 1, top, width, down},
            {left - width, bottom + 1, across, width}};
}

// The ring is built from a bounding box and can reach over unexplored areas or the land of a
// neighbour, so a cell must pass this test before it becomes a raid point.
bool IsWildLand(const World& world, Location at) {
    return world.system<TerritorySystem>().IsTerritory(at.x, at.y) &&
           world.system<AreaSystem>().GetAreaState(at.x, at.y) == AreaData::STATE_EXPLORED &&
           world.system<TownSystem>().IsOutOfTownTerritory(at.x, at.y);
}

// Both halves must be present to count as a point. ForgetRaid leaves them in place, so the next
// choice starts near the last point.
std::optional<Location> RaidPoint(const Entity& e) {
    const BlackboardInt& memory = e.ai().bi;
    if (!memory.ContainsKey(BKI::RAID_XI) || !memory.ContainsKey(BKI::RAID_YI)) return std::nullopt;
    return Location{memory[BKI::RAID_XI], memory[BKI::RAID_YI]};
}
void SetRaidPoint(Entity& e, Location at) {
    e.ai().bi.Set(BKI::RAID_XI, at.x);
    e.ai().bi.Set(BKI::RAID_YI, at.y);
}

std::optional<Location> SearchNearRaidLocation(const Entity& e, const std::vector<Rect>& ring) {
    std::optional<Location> last = RaidPoint(e);
    if (!last) return std::nullopt;
    int reach = DispatchAreaSelectSystem::GetDispatchRange(e);
    std::vector<Location> near;
    for (Location at :
         CellUtil::GetRect(last->x - reach, last->y - reach, 2 * reach, 2 * reach, false))
        if (std::ranges::any_of(ring, [&](const Rect& r) { return r.Contains(at.x, at.y); }))
            near.push_back(at);
    // Shuffling first makes the pick random, while IsWildLand runs only until the first hit. An
    // empty ring leaves no candidates and gives no point.
    Random::Shuffle(near);
    auto found = std::ranges::find_if(near, [&](Location at) { return IsWildLand(e.world(), at); });
    return found == near.end() ? std::nullopt : std::optional(*found);
}

std::optional<Location> SelectRaidLocation(const Entity& e) {
    std::vector<Rect> ring = GetRectsAroundTown(e);
    if (auto near = SearchNearRaidLocation(e, ring)) return near;
    // One random cell per side is tried, so the result can be empty although wild land exists.
    // DecideRaid then returns false, and UpdateRaiding ends the raid.
    Random::Shuffle(ring);
    for (const Rect& side : ring) {
        int x = side.x + Random::Rand(side.width), y = side.y + Random::Rand(side.height);
        if (IsWildLand(e.world(), {x, y})) return Location{x, y};
    }
    return std::nullopt;
}

// ---- How

void ForgetRaid(Entity& e) {
    // Another duty in priorityState is left alone.
    if (e.ai().priorityState == Human::STATE_RAIDING) e.ai().priorityState = 0;
}

// True: something else is more urgent.
bool IsCalledAway(Entity& e) {
    // Two things end the raid: a more urgent duty, or a missing raid flag in free time. FollowDuty
    // runs before ChangeState because priorityState is read after it. On true the state has
    // already changed, so the caller must return without touching the phase.
    bool isFree = Ai::IsFree(e, Ai::kToOwnWork);
    if (isFree && e.human().Check(Human::FLAG_RAID)) return false;
    Halt(e);
    isFree ? ForgetRaid(e) : Ai::FollowDuty(e);
    AISystem::ChangeState(e, isFree ? int(Human::STATE_THINKING) : e.ai().priorityState, 0);
    return true;
}

void SetOut(Entity& e, Location to) {
    if (!IsOnVehicle(e) && Ai::ReserveToRentVehicle(e)) Mount(e);
    // After a teleport no walk is planned. The caller adds its Phase step in both cases, so the
    // round is planned on arrival either way.
    if (UseTeleportIfSatisfyConditions(e, to.x, to.y)) return;
    Plan(e).Walk(to);  // through the air if the mount can fly
    AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WALK, false);
}

}  // namespace

bool Ai::DecideRaid(Entity& e) {
    std::optional<Location> at = SelectRaidLocation(e);
    if (!at) return false;
    SetRaidPoint(e, *at);
    if (e.ai().path) e.ai().path->clear();
    // The raid becomes the duty only if there is none; one that is already set keeps its place.
    if (e.ai().priorityState == 0) e.ai().priorityState = Human::STATE_RAIDING;
    AISystem::ChangeState(e, Human::STATE_RAIDING, 0);
    Log::Println("遊撃地点設定");
    return true;
}

void Ai::EnterRaiding(Entity& e) {
    if (!RaidPoint(e)) AISystem::ToNextStateImmediate(e, 0);
}

void Ai::UpdateRaiding(Entity& e) {
    using namespace JourneyPhase;
    // kToStable, kTravels and kWalks have no case below: the person stays in them until the Phase
    // step at the end of the plan moves on.
    enum { kBegins, kToStable, kSetsOut, kTravels, kWalks = kNextCell + 1, kSearches, kGathers };
    AIComponent& ai = e.ai();
    // From kWalks on, a cell that was begun is finished first; the next check comes when the phase
    // is back at kNextCell.
    if (ai.phase <= kNextCell && IsCalledAway(e)) return;
    std::optional<Location> point = RaidPoint(e);
    switch (ai.phase) {
        case kBegins:
            ai.phase = kSetsOut;
            if (const Entity* stable = IsOnVehicle(e) ? nullptr : Ai::ReserveToRentVehicle(e)) {
                Plan(e)
                    .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                    .Walk(At(*stable))
                    .Animate(AnimationSet::BEHAVIOR_HAND)
                    .Phase(kSetsOut);
                ai.phase = kToStable;
            }
            return;
        case kSetsOut:
            if (!point) return AISystem::ToNextStateImmediate(e, 0);
            SetOut(e, *point);
            Plan(e).Phase(kPlanRound);
            ai.phase = kTravels;
            return;
        case kPlanRound:
            if (!point) return AISystem::ToNextStateImmediate(e, 0);
            ai.path = CellsToExplore(e, *point);
            // Dropped once here, so that kNextCell can take the front cell without testing it.
            std::erase_if(*ai.path, [&](const Vector2D<int>& cell) {
                return !e.world().system<TerritorySystem>().IsTerritory(cell.x, cell.y);
            });
            ai.phase = kNextCell;
            return;
        case kNextCell: {
            if (!ai.path) {
                ai.phase = kPlanRound;
                return;
            }
            if (ai.path->empty()) {
                if (auto next = SelectRaidLocation(e)) {
                    SetRaidPoint(e, *next);
                    Log::DebugLog("遊撃地点変更");
                    return AISystem::ChangeState(e, Human::STATE_RAIDING, 0);
                }
                // Otherwise the raid would stay the person's duty after it has ended.
                ForgetRaid(e);
                return AISystem::ToNextStateImmediate(e, 0);
            }
            Vector2D<int> cell = ai.path->front();
            ai.path->pop_front();
            Plan(e)
                .Animate(AnimationSet::BEHAVIOR_EQUIP_WALK)
                .Walk({cell.x, cell.y})
                .Phase(kSearches);
            AISystem::ChangeWeaponImage(e, e.equip().weapon());
            ai.phase = kWalks;
            return;
        }
        case kSearches:
            SearchSpecialTreasure(e);
            // AttemptGathering is the fallback when SearchAndGather returns false. kGathers then
            // waits until the scripts are used up.
            if (!SearchAndGather(e)) AttemptGathering(e);
            ai.phase = kGathers;
            return;
        case kGathers:
            if (ai.scripts.empty()) ai.phase = kNextCell;
            return;
    }
}

void Ai::ExitRaiding(Entity& e) {
    if (IsAlive(e.ai().subject4)) AISystem::DropOff(e);
}

static void OnSkillChanged(const SetSkillEventArgs& args, bool isSet) {
    Entity& e = *args.Entity;
    if (!e.hasHuman() || !args.SkillData) return;
    // The craft time is a stored value that depends on this skill, so it is worked out again, but
    // only where it was stored before.
    if (args.SkillData->type == SkillData::TYPE_CRAFT_TIME_EXTENSION && e.hasAI() &&
        e.ai().bi.ContainsKey(BKI::CRAFTABLE_TIME_IN_ONE_DAY))
        e.ai().bi.Set(BKI::CRAFTABLE_TIME_IN_ONE_DAY, Ai::CalcCraftTimeSecInOneDay(e));
    if (args.SkillData->type != SkillData::TYPE_RAID) return;
    // Losing the skill does not stop a raid at once: IsCalledAway sees the flag at its next check.
    isSet ? e.human().FlagOn(Human::FLAG_RAID) : e.human().FlagOff(Human::FLAG_RAID);
    Log::DebugLog(fmt::format("[遊撃フラグ {}] {}", isSet ? "ON" : "OFF", e.human().name));
}
void Ai::OnSetSkill(const SetSkillEventArgs& args) { OnSkillChanged(args, true); }
void Ai::OnRemovedSkill(const SetSkillEventArgs& args) { OnSkillChanged(args, false); }

}  // namespace game
