#include "game/ai/route.h"

#include <algorithm>
#include <cmath>

#include "game/ai/ai_system.h"
#include "game/ai/plan.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"

namespace game {

bool MoveStart(Entity& e, Ground, int toX, int toZ, int rapid, bool) {
    Plan::First(e).Straight(toX, toZ, rapid);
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
