#include "game/ai/route.h"

#include <algorithm>
#include <cmath>

#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/data/balloon_flags.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/path_finding_system.h"

namespace game {

// Of three places in a row the middle one goes while the way leads straight on behind them.
static void Straighten(List<Location>& way) {
    for (size_t i = 0; i + 3 < way.size();) {
        Location a = way[i], c = way[i + 2], d = way[i + 3];
        if ((a.x == c.x && a.x == d.x) || (a.y == c.y && a.y == d.y))
            way.erase(way.begin() + int(i) + 1);
        else
            i++;
    }
}

bool MoveStart(Entity& e, Ground ground, int toX, int toZ, int rapid, bool abort) {
    World& world = e.world();
    const MapComponent& map = world.map();
    int fromX = int(e.position().x), fromZ = int(e.position().z);
    if (fromX == toX && fromZ == toZ) return true;
    Location start{fromX / map.stepX, fromZ / map.stepZ}, goal{toX / map.stepX, toZ / map.stepZ};
    if (start == goal) return Plan::First(e).Straight(toX, toZ, rapid), true;

    auto& paths = world.system<PathFindingSystem>();
    const NodeGraph& graph =
        ground == Ground::Walk ? paths.GetNodeGraph() : paths.GetAttackNodeGraph();
    static List<Location> way;  // keeps its room
    way = paths.FindPath(graph, start, goal, abort);
    if (way.empty()) {
        world.CreateFukidashi(e, 0, BalloonFlags::LostWay, 20);
        return false;
    }
    for (Location& place : way) place = {place.x * map.stepX, place.y * map.stepZ};
    way.front() = {fromX, fromZ};
    way.back() = {toX, toZ};
    Straighten(way);
    Straighten(way);
    std::deque<Command>& queue = e.ai().scripts;
    for (size_t i = way.size(); i-- > 0;) queue.push_front({SCR_MOVE, way[i].x, way[i].y, rapid});
    return true;
}

bool Move(Entity& e, float x, float z, float rapid) {
    if (rapid >= 0 && rapid < 0.1f) rapid = GetMoveSpeed(e);
    PositionComponent& place = e.position();
    float dx = x - place.x, dz = z - place.z, way = std::hypot(dx, dz);
    if (rapid < 0 || way <= rapid) {
        place.x = x, place.z = z;
        if (e.hasAnimation()) e.animation().rate = 1;
        return true;
    }
    e.speed().vx = dx * rapid / way;
    e.speed().vz = dz * rapid / way;
    return false;
}

bool MoveVertical(Entity& e, float y, float rapid) {
    if (rapid <= 0) rapid = GetMoveSpeed(e) / 4;
    float way = y - e.position().y;
    if (std::abs(way) <= rapid) {
        e.position().y = y;
        return true;
    }
    e.speed().vy = way > 0 ? rapid : -rapid;
    return false;
}

float GetMoveSpeed(Entity& e) {
    constexpr float kWalk = 2.23f;
    float speed = kWalk;
    const CellComponent& cell = e.cell();
    const Entity* chip = MapSystem::GetMapChip(e.world(), cell.xi, cell.yi, true);
    if (IsAlive(chip) && chip->hasMapChip())
        speed = std::max(float(chip->mapChip().GetData().moveSpeedRate) * kWalk / 100, 0.01f);
    if (e.hasAnimation()) e.animation().rate = std::max(int(speed * 0.5f), 1);
    return speed;
}

bool IsOnVehicle(const Entity& e) {
    const HumanComponent* human = e.findHuman();
    return human && human->Check(HumanComponent::FLAG_HORSE);
}
bool IsOnFlyingVehicle(const Entity& e) { return AISystem::CanMoveInAir(e); }
void GetOff(Entity& e) {
    e.human().FlagOff(HumanComponent::FLAG_HORSE);
    e.ai().bi.Remove(BKI::VEHICLE_DATA_ID);
}
bool UseTeleportIfSatisfyConditions(Entity&, int, int) { return false; }

}  // namespace game
