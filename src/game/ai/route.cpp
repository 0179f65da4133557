/*
 * Turns a goal into steps, and a step into speed. MoveStart finds a way between cells and puts its
 * points as SCR_MOVE commands at the front of the queue; Move and MoveBase set the speed towards
 * one point and report the arrival, at the pace that GetMoveSpeed works out from ground, mount,
 * skills and energy. FollowThings redirects plans when a building shifts, and Halt drops them.
 * Mounts, teleports, projectiles and ladders have their own helpers. Location holds cells in some
 * places and map positions in others, so check whether a value was multiplied by stepX and stepZ.
 */
#include "game/ai/route.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "base/cell_util.h"
#include "base/list_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/define.h"
#include "game/ai/gather.h"
#include "game/ai/plan.h"
#include "game/ai/resident.h"
#include "game/combat/skill_system.h"
#include "game/common/app_data.h"
#include "game/common/save_keys.h"
#include "game/data/balloon_flags.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/terrain_data.h"
#include "game/data/vehicle_data.h"
#include "game/economy/material_system.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/animation_component.h"
#include "game/ecs/components/attack_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/projectile_component.h"
#include "game/ecs/components/queue_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"
#include "game/town/town_system.h"
#include "game/view/animation_set.h"
#include "game/view/effect_factories.h"
#include "game/view/effect_ids.h"

namespace game {

// Removes the middle one of three cells in a row, so that the way has fewer steps.
static void Straighten(List<Location>& way) {
    for (size_t i = 0; i + 3 < way.size();) {
        Location a = way[i], c = way[i + 2], d = way[i + 3];
        // The fourth cell must lie in the same line, so the cell before a corner stays, and so do
        // the last two of the way. (1,1), (1,2), (1,3), (1,4) becomes (1,1), (1,3), (1,4). After
        // an erase, i stays, because the new neighbours may be in line as well.
        if ((a.x == c.x && a.x == d.x) || (a.y == c.y && a.y == d.y))
            way.erase(way.begin() + int(i) + 1);
        else
            i++;
    }
}

// A ring of palisades can be finished around somebody, who then steps over it. Returns the way out
// on the side of the goal; empty if the ring has a gap, or holds a whole town.
static List<Location> WayOverPalisade(World& world, Location start, Location goal) {
    constexpr size_t kMost = 60;  // cells
    auto& map = world.system<MapSystem>();
    // A cell without a record counts as closed, like a palisade. As the cell beyond it must be
    // open, nobody is led over the edge of the map.
    auto isOpen = [&](Location at) {
        const MapChipData* chip = map.RecordAt(at);
        return chip && chip->type != MapChipData::TYPE_BARRIER;
    };
    struct Step {
        Location at;
        size_t from;  // index in `inside`
    };
    // A search in widening circles: `inside` is both the queue and the list of cells reached. It
    // grows while the loop runs, so cells are named by index; a reference would not survive
    // push_back. The first entry points to itself.
    std::vector<Step> inside{{start, 0}}, outside;
    for (size_t i = 0; i < inside.size(); i++) {
        // More than 60 cells reached means that there is a gap or a very large ring.
        if (inside.size() > kMost) return {};
        for (Location step : Direction::OFFSETS) {
            Location here = inside[i].at, next{here.x + step.x, here.y + step.y};
            Location beyond{next.x + step.x, next.y + step.y};
            if (isOpen(next) && !morvo::Contains(inside, next, &Step::at))
                inside.push_back({next, i});
            else if (!isOpen(next) && isOpen(beyond))
                outside.push_back({beyond, i});
        }
    }
    // The cell behind a palisade may belong to the inside too, reached by another way round.
    // Crossing there would not lead out.
    std::erase_if(outside, [&](const Step& s) { return morvo::Contains(inside, s.at, &Step::at); });
    if (outside.empty()) return {};
    Step last = *std::ranges::min_element(
        outside, {}, [&](const Step& step) { return Distance(step.at, goal); });
    List<Location> way{last.at};
    // Goes back from the outer cell through `from` until the start is in the list, hence the
    // reversal. From (5,5) over a palisade at (6,5) the result is (5,5), (7,5); the palisade
    // itself is not a step.
    for (; last.at != start; way.push_back(last.at)) last = inside[last.from];
    std::ranges::reverse(way);
    return way;
}

// Takes map positions, not cells. True means that the person is there already or that the steps
// are queued; false means that no way was found, and a balloon shows it.
bool MoveStart(Entity& e, Ground ground, int toX, int toZ, int rapid, bool abort) {
    World& world = e.world();
    const MapComponent& map = world.map();
    int fromX = int(e.position().x), fromZ = int(e.position().z);
    if (fromX == toX && fromZ == toZ) return true;
    Location start{fromX / map.stepX, fromZ / map.stepZ}, goal{toX / map.stepX, toZ / map.stepZ};
    // Within one cell there is no way to look for, so the person goes straight to the exact
    // position.
    if (start == goal) return Plan::First(e).Straight(toX, toZ, rapid), true;

    auto& paths = world.system<PathFindingSystem>();
    const NodeGraph& graph =
        ground == Ground::Walk ? paths.GetNodeGraph() : paths.GetAttackNodeGraph();
    static List<Location> way;  // keeps its room
    way = paths.FindPath(graph, start, goal, abort);
    if (way.empty() && ground == Ground::Walk && e.hasHuman()) {
        way = WayOverPalisade(world, start, goal);
        if (!way.empty()) {  // from there, the person looks for the way again
            // This must use the real goal before the next line replaces it with the cell beyond
            // the palisade. The steps pushed below land in front of this command, so the new
            // search comes after the crossing.
            Plan::First(e).Add({SCR_MOVE_ROUTE, toX, toZ, rapid, 0, !abort});
            toX = way.back().x * map.stepX, toZ = way.back().y * map.stepZ;
        }
    }
    if (way.empty()) {
        world.CreateFukidashi(e, 0, BalloonFlags::LostWay, 20);
        return false;
    }
    for (Location& place : way) place = {place.x * map.stepX, place.y * map.stepZ};
    // The ends get the exact positions in place of those of their cells, so the walk starts where
    // the person stands and ends at the point asked for.
    way.front() = {fromX, fromZ};
    way.back() = {toX, toZ};
    Straighten(way);
    Straighten(way);
    std::deque<Command>& queue = e.ai().scripts;
    // Pushed from last to first, so that way[0] ends up at the very front and whatever was planned
    // before comes after the walk.
    for (size_t i = way.size(); i-- > 0;) queue.push_front({SCR_MOVE, way[i].x, way[i].y, rapid});
    return true;
}

bool Move(Entity& e, float x, float z, float rapid) {
    if (!MoveBase(e, x, z, rapid)) return false;
    if (e.hasAnimation()) e.animation().rate = 1;
    return true;
}

// A negative rapid puts the entity there at once, 0 up to 0.1 means its own pace, and more is the
// distance for one step. Returns true on arrival; until then only the speed changes, not the
// position.
bool MoveBase(Entity& e, float x, float z, float rapid) {
    if (rapid >= 0 && rapid < 0.1f) rapid = GetMoveSpeed(e);
    PositionComponent& place = e.position();
    float dx = x - place.x, dz = z - place.z, way = std::hypot(dx, dz);
    if (rapid < 0 || way <= rapid) {
        place.x = x, place.z = z;
        return true;
    }
    // Splits the pace over both axes: dx 30, dz 40 and rapid 5 give vx 3 and vz 4. The way is
    // longer than rapid here, so it is not 0.
    e.speed().vx = dx * rapid / way;
    e.speed().vz = dz * rapid / way;
    return false;
}

// Without a pace of its own, a climb goes at a quarter of the walking speed.
bool MoveVertical(Entity& e, float y, float rapid) {
    return MoveVerticalBase(e, y, rapid > 0 ? rapid : GetMoveSpeed(e) / 4);
}

bool MoveVerticalBase(Entity& e, float y, float rapid) {
    float way = y - e.position().y;
    if (std::abs(way) <= rapid) {
        e.position().y = y;
        return true;
    }
    e.speed().vy = way > 0 ? rapid : -rapid;
    return false;
}

// The rect and the step are in cells. Queue places inside the rect are shifted by the step, and
// walks that end there get a new goal.
void FollowThings(World& world, const Rect& from, Location step) {
    const MapComponent& map = world.map();
    auto isThere = [&](const Command& c) {  // people stand a little beside the middle of a cell
        // Adding half a step rounds to the nearest cell: with a step of 32, both 95 and 96 give
        // cell 3, where plain division would give 2 for 95.
        return from.Contains((c.w[1] + map.stepX / 2) / map.stepX,
                             (c.w[2] + map.stepZ / 2) / map.stepZ);
    };
    Rect to{from.x + step.x, from.y + step.y, from.width, from.height};
    auto usesWhatStays = [&](const Entity& e) {  // from a cell of this building
        const Entity* used = TownSystem::GetUsed(e);
        return IsAlive(used) && used->hasMapChip() &&
               !to.Contains(used->cell().xi, used->cell().yi);
    };
    for (Entity& e : world.GetSubSet(Filter::And(ComponentType::Human, ComponentType::AI))) {
        if (usesWhatStays(e)) continue;
        if (QueueComponent* queue = e.findQueue();
            queue && from.Contains(queue->queueXi_, queue->queueYi_))
            queue->queueXi_ += step.x, queue->queueYi_ += step.y;
        std::deque<Command>& plan = e.ai().scripts;
        for (size_t i = 0; i < plan.size(); i++) {
            Command& c = plan[i];
            if (c.code() == SCR_QUEUE && from.Contains(c.w[2], c.w[3]))
                c.w[2] += step.x, c.w[3] += step.y;
            // A walk is a run of SCR_MOVE commands, and only its last point is a goal. The points
            // before it may cross the building without being meant for it.
            bool endsHere = i + 1 == plan.size() || plan[i + 1].code() != SCR_MOVE;
            if ((c.code() != SCR_MOVE && c.code() != SCR_MOVE_ROUTE) || !endsHere || !isThere(c))
                continue;
            c = {SCR_MOVE_ROUTE,
                 c.w[1] + step.x * map.stepX,
                 c.w[2] + step.y * map.stepZ,
                 c.w[3],
                 0,
                 1};
            // These steps lead to the old place, and the SCR_MOVE_ROUTE command replaces them all.
            // i goes down with each erase and so keeps pointing at that command; the reference c
            // must not be used after an erase.
            for (; i > 0 && plan[i - 1].code() == SCR_MOVE; i--)  // the old way
                plan.erase(plan.begin() + int(i) - 1);
            // If the command is now first, the person was perhaps in the middle of an erased step
            // and would drift on with its speed.
            if (SpeedComponent* speed = e.findSpeed(); i == 0 && speed) *speed = {};
        }
    }
}

// Drops the whole plan but leaves a mount as it is; GiveBackMount is there for that.
void Halt(Entity& e) {
    e.ai().RemoveAllCommands();
    if (SpeedComponent* speed = e.findSpeed()) *speed = {};
    // This flag keeps people on a ladder above the ground. Without the ladder they must come down.
    if (HumanComponent* human = e.findHuman())
        human->FlagOff(HumanComponent::FLAG_HEIGHT_NO_EFFECT);
}

// Also sets the rate of the walking animation, so calling it is not a mere question. Rates
// multiply first, and the skill bonus is added at the end, untouched by ground or tiredness.
float GetMoveSpeed(Entity& e) {
    constexpr float kWalk = 2.23f;
    bool flies = IsOnFlyingVehicle(e);
    int rate = flies ? 100 : e.world().system<MapSystem>().WalkingRateAt(At(e));
    // The lower limit keeps people moving on ground with a rate of 0; otherwise they would not
    // arrive.
    float speed = std::max(float(rate) * kWalk / 100, 0.01f);

    if (const HumanComponent* human = e.findHuman()) {
        constexpr int kNoPicture = -2;
        if (human->Check(HumanComponent::FLAG_HORSE)) {
            const VehicleData* vehicle =
                Data::vehicleData.Find(e.ai().bi.Get(BKI::VEHICLE_DATA_ID, -1));
            speed = speed * float(vehicle ? vehicle->speedRate : Define::HORSE_SPEED_RATE) / 100;
        } else if (human->imgIds[HumanComponent::IMG_VEHICLE] != kNoPicture &&
                   HasSkill(e, SkillData::TYPE_LIFT)) {
            speed *= 1.5f;
        }
        // Whoever dashes is not slowed down by tiredness. On ground with rate 100, a tired walker
        // without other effects gets 2.23 / 2 = 1.115.
        if (human->Check(HumanComponent::FLAG_DASH | HumanComponent::FLAG_DASH_ALWAYS))
            speed *= float(Define::DASH_SPEED_RATE) / 100;
        else if (Ai::IsTired(e))
            speed /= 2;
        if (AppData::Saved(AppData::SAVEI_RESIDENT_SPEED_UP_EFFECT_FRAMES) > 0)
            speed *= float(Define::RESIDENT_SPEED_UP_RATE) / 100;
    } else if (const MonsterComponent* monster = e.findMonster()) {
        // Both can apply: an attacking monster that dashes on ground with rate 100 gets 2.23 * 4 =
        // 8.92, and an animation rate of 4.
        if (e.ai().state == MonsterComponent::STATE_ATTACK) speed *= 2;
        if (monster->Check(MonsterComponent::FLAG_DASH)) speed *= 2;
    }
    if (const SkillData* quick = FindSkill(e, SkillData::TYPE_LAND_SPEED_UP))
        speed += float(quick->value);
    if (!flies && e.hasAnimation()) e.animation().rate = std::max(int(speed * 0.5f), 1);
    return speed;
}

// Several terrains can share a nature group and differ in their picture, so the picture now seen
// decides. If none fits, the chip's own terrain is the answer.
const TerrainData& GetTerrainData(const Entity& chip) {
    const TerrainData& own = chip.mapChip().GetData().terrainData();
    const Entity* nature = MaterialSystem::GetNature(chip);
    const Entity& seen = nature ? *nature : chip;
    int image = seen.hasImage() ? seen.image().texIds[0] : -1;
    for (const TerrainData& terrain : Data::terrainData)
        if (terrain.natureGroupId == own.natureGroupId && terrain.img == image) return terrain;
    return own;
}

bool IsOnVehicle(const Entity& e) {
    const HumanComponent* human = e.findHuman();
    return human && human->Check(HumanComponent::FLAG_HORSE);
}
bool IsOnFlyingVehicle(const Entity& e) { return AISystem::CanMoveInAir(e); }
bool IsSpeedAffectedByChip(const Entity& e) { return !IsOnFlyingVehicle(e); }
// The flag and the vehicle id belong together: GetMoveSpeed takes the pace from the id and falls
// back to HORSE_SPEED_RATE if it finds no vehicle. GetOff clears both.
void GetOn(Entity& e, int vehicleDataId) {
    e.human().FlagOn(HumanComponent::FLAG_HORSE);
    e.ai().bi.Set(BKI::VEHICLE_DATA_ID, vehicleDataId);
}
void GetOff(Entity& e) {
    e.human().FlagOff(HumanComponent::FLAG_HORSE);
    e.ai().bi.Remove(BKI::VEHICLE_DATA_ID);
}

void Mount(Entity& e) {
    // Without this, somebody already mounted would rent a second time.
    if (IsOnVehicle(e)) return;
    auto& stables = e.world().system<VehicleRentalSystem>();
    Entity* stable = stables.SearchRentalFacility(&e);
    if (stables.Rent(stable, &e)) GetOn(e, stable->facility().GetData().vehicleId);
}
void GiveBackMount(Entity& e) {
    if (auto* stables = e.world().findSystem<VehicleRentalSystem>())
        stables->Return(stables->SearchRentalFacility(&e));  // perhaps the mount was only reserved
    if (IsOnVehicle(e)) GetOff(e);
}

// Teleports only if the way is long.
bool UseTeleportIfSatisfyConditions(Entity& e, int xi, int yi) {
    Location goal{xi, yi};
    if (Distance(At(e), goal) < Define::TELEPORT_MIN_DISTANCE) return false;
    return SkillSystem::UseActivitySkillIfSatisfyConditions(
        e, SkillData::TYPE_TELEPORT, [&](const SkillData&) {
            // Smoke rises at both ends; the first puff needs the old position, so it comes before
            // p.Set.
            PositionComponent& p = e.position();
            e.world().CreateEffect({p.x, p.y + 10, p.z}, EffectIds::SMOKE);
            Spot there = goal;
            p.Set(there.x, 0, there.z);
            e.world().CreateEffect(there, EffectIds::SMOKE);
        });
}

// The result is a map position, although its type is also used for cells. For a hall at cell
// (10,20) with steps of 32 and a direction below DOWN it is (352,640), or (352,624) with center.
// Empty if the person has no living town or hall.
std::optional<Location> SearchTownhallPosition(const Entity& e, bool center) {
    const ResidentComponent* resident = e.findResident();
    const Entity* town = resident ? resident->town : nullptr;
    const Entity* hall = IsAlive(town) ? town->town().townhall : nullptr;
    if (!IsAlive(hall) || !hall->hasCell()) return std::nullopt;
    const MapComponent& map = e.world().map();
    auto [xi, yi] = At(*hall);
    int dir = hall->hasDirection() ? hall->direction().dir : 0;
    if (dir < Direction::DOWN)
        return Location{(xi + 1) * map.stepX, yi * map.stepZ - (center ? map.stepZ / 2 : 0)};
    return Location{xi * map.stepX - (center ? map.stepX / 2 : 0), (yi + 1) * map.stepZ};
}

int FireProjectile(Entity& e, const Shot& shot) {
    // At least 1, as the way is divided by it below.
    int speed = std::max(shot.speed, 1);
    float way =
        std::hypot(shot.end.x - shot.start.x, shot.end.y - shot.start.y, shot.end.z - shot.start.z);
    // Rounded down: a way of 50 at speed 4 takes 12 frames. Its height would be 50 * 50 / 100 =
    // 25; ways of up to 44 stay at the lower limit of 20.
    int frames = int(way / float(speed));
    e.RemoveModifyAnimation();
    e.RemoveProjectile();
    e.AddProjectile({.start = shot.start,
                     .end = shot.end,
                     .speed = speed,
                     .maxHeight = std::clamp(int(way * way / 100), 20, 100),
                     .maxFrame = frames,
                     .parent = shot.parent})
        .AddModifyAnimation({.type = ModifyAnimationComponent::Type::Rotate, .loop = true});
    if (shot.anim) e.AddAnimation({});
    if (shot.skill) e.AddAttack({shot.skill->id});
    return frames;
}

// Only for residents. Without a living town hall, the flight ends where it starts.
int FlyToTown(Entity& e) {
    const Entity* town = e.resident().town;
    const Entity* hall = IsAlive(town) ? town->town().townhall : nullptr;
    const PositionComponent& p = e.position();
    Vector3 here{p.x, 0, p.z};
    return FireProjectile(e, {.start = here, .end = IsAlive(hall) ? Spot(At(*hall)) : Spot(here)});
}

void MoveRoute(Entity& e, int xi, int yi) { Plan(e).Walk({xi, yi}); }
void MoveTo(Entity& e, Location cell, int dir) { Plan(e).Walk(cell).Turn(dir); }

// dir is where the person looks, so the place to stand is one cell back from the target, against
// dir.
void MoveToFrontOf(Entity& e, Location cell, int dir) {
    Location back = Direction::OFFSETS[Direction::Invert(dir)];
    MoveTo(e, {cell.x + back.x, cell.y + back.y}, dir);
}

// Over the edge, backwards down the ladder, and one step away.
void DownLadder(Entity& e) {
    using namespace AnimationSet;
    Location cell = At(e);
    const MapComponent& map = e.world().map();
    const Entity* tower = MapSystem::GetMapChipBuild(map, cell.x, cell.y);
    if (!IsAlive(tower)) return;
    int dir = tower->hasDirection() ? tower->direction().dir : 0;
    Location out = Direction::OFFSETS[Direction::Invert(dir)];
    const MapChipData& data = tower->mapChip().GetData();
    // How far the edge lies from the person's cell. With a step of 32, size 2 and offset −1 it is
    // −(32 * 1 / 4 + 14) = −22; offset 0 keeps that axis unchanged.
    auto edge = [](int offset, int step, int size) {
        return offset * (step * (size - 1) / 4 + 14);
    };
    Plan plan(e);
    // The flag must be set before the person leaves the edge and cleared only at height 0. Turning
    // to dir on the way down makes them face the tower.
    plan.Flag(HumanComponent::FLAG_HEIGHT_NO_EFFECT)
        .Animate(BEHAVIOR_EQUIP_WALK)
        .WalkTo(edge(out.x, map.stepX, data.sizeWidth) + cell.x * map.stepX,
                edge(out.y, map.stepZ, data.sizeHeight) + cell.y * map.stepZ)
        .Turn(dir)
        .Animate(BEHAVIOR_EQUIP_CLIMB)
        .Climb(0)
        .Unflag(HumanComponent::FLAG_HEIGHT_NO_EFFECT)
        .Animate(BEHAVIOR_EQUIP_WALK);
    Location front{cell.x + out.x, cell.y + out.y};
    // The last step away is left out if OutOfPalisade names another cell than the one in front.
    if (Ai::OutOfPalisade(e.world(), front) == front) plan.Walk(front);
}

// Moves the person at once, without a walk, and does nothing if no cell around the building is
// suitable.
void StepBeside(Entity& e, const Entity& building) {
    if (!building.hasMapChipRect()) return;
    Location at = At(e);
    Rect area = building.mapChipRect().ToRect();
    std::vector<Location> around =
        CellUtil::GetRect(area.x - 1, area.y - 1, area.width + 2, area.height + 2, false);
    std::erase_if(around, [&](Location cell) { return !InvitesToStroll(e.world(), cell); });
    // At equal distance the larger x + y wins: from (5,5), the cell (6,5) with −11 comes before
    // (4,5) with −9.
    auto nearest = std::ranges::min_element(
        around, {}, [&](Location c) { return std::pair(Distance(at, c), -c.x - c.y); });
    if (nearest == around.end()) return;
    Spot there = *nearest;
    e.position().Set(there.x, 0, there.z);
}

}  // namespace game
