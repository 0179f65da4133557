/*
 * Answers what a character knows about others and the ground by reading components, the map and
 * the territories; only Remember changes something, in the memory of the character.
 */
#include "game/ecs/senses.h"

#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/map/territory_system.h"

namespace game {

int Distance(const Entity& a, const Entity& b) { return Distance(At(a), At(b)); }

// Being in a tent also hides a human, so the flag tells the two cases apart. Anything invisible
// that is not human counts as inside.
bool IsInside(const Entity& e) {
    return e.hasInvisible() && !(e.hasHuman() && e.human().Check(HumanComponent::FLAG_TENT));
}

// Memory holds an id, not a pointer, so the entity is looked up and checked anew on each call.
Entity* Recall(const Entity& e, BKL key) {
    Entity* whom = e.world().GetEntity(e.ai().bl.Get(key, -1));
    return IsAlive(whom) ? whom : nullptr;
}
void Remember(Entity& e, BKL key, const Entity& whom) { e.ai().bl.Set(key, whom.id()); }

// True only for the step out of the territory. A step within the mist, or back from it, gives
// false.
bool EntersMist(World& world, Location from, Location to) {
    const auto& territory = world.system<TerritorySystem>();
    return territory.IsTerritory(from.x, from.y) && !territory.IsTerritory(to.x, to.y);
}

bool InvitesToStroll(World& world, Location cell) {
    const MapChipData* chip = world.system<MapSystem>().RecordAt(cell);
    return chip && chip->type != MapChipData::TYPE_BUILDING &&
           !chip->Check(MapChipData::FLAG_NO_TRAFFIC) &&
           chip->Check(MapChipData::FLAG_WANDER_TARGET);
}

const SkillData* FindSkill(const Entity& e, int type) {
    const SkillComponent* skills = e.findSkill();
    return skills ? skills->SearchSkillTypeOf(type) : nullptr;
}
bool HasSkill(const Entity& e, int type) {
    const SkillComponent* skills = e.findSkill();
    return skills && skills->HasSkillTypeOf(type);
}

}  // namespace game
