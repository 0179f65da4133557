#include "game/combat/conquest.h"

#include "game/ai/senses.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/town_system.h"

namespace game {
namespace {

World& Realm() { return Worlds::Instance().Main; }

}  // namespace

Entities Conquest::Members() const {
    Entities members;
    for (int64_t id : memberIds)
        if (Entity* e = Realm().GetEntity(id); IsAlive(e)) members.push_back(e);
    return members;
}

Entity* Conquest::town() const { return Realm().system<TownSystem>().SearchTown(townId); }

Entity* BossConquest::boss() const {
    Entity* boss = Realm().GetEntity(bossId);
    return IsAlive(boss) ? boss : nullptr;
}

Location BossConquest::place() const {
    const Entity* e = boss();
    if (!e) return {};
    Location at = At(*e);
    return {at.x, at.y + 1};
}

int BossConquest::CostOf(const Entity& member) const {
    const Entity* e = boss();
    if (!e || !member.hasResident() || spBossDataId != -1) return 0;
    Location at = At(*e);
    return DispatchAreaSelectSystem::GetCost(member.resident().town, at.x, at.y, member);
}

const AreaData* BossConquest::area() const { return Data::areaData.Find(areaDataId); }

}  // namespace game
