#include "game/town/animal_system.h"

#include "base/random.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/enemy_base_system.h"
#include "game/data/area_data.h"
#include "game/data/house_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/area_component.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/garbage_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/modify_animation_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/map/area_system.h"
#include "game/map/map_system.h"
#include "game/town/land_system.h"
#include "game/view/cell_culling_system.h"
#include "game/view/effect_ids.h"

namespace game {
namespace {

using Chip = MapChipData;
using Monster = MonsterComponent;

bool IsChip(const Entity* e, int category) {
    return IsAlive(e) && e->hasMapChip() && e->mapChip().GetData().category == category;
}
bool IsAnimal(const Entity& e) {
    return e.hasMonster() && e.monster().data().type == MonsterData::TYPE_ANIMAL;
}
// In a glass case of a menagerie: nobody may catch it there.
bool IsExhibited(const Entity& animal) {
    return animal.hasCell() && IsChip(animal.cell().parent, Chip::CATEGORY_EXHIBITION_SHELF);
}
bool Suits(const Entity& animal, bool forZoo) {
    return animal.monster().data().Check(MonsterData::FLAG_FOR_ZOO) == forZoo;
}
bool ComesFrom(const Entity& animal, const Entity& feed) {
    return animal.ai().bl.Get(BKL::BIRTH_FEED_ENTITY_ID, -1) == feed.id();
}

}  // namespace

void AnimalSystem::Init(World& world) {
    for (Entity& e : world.GetSubSet(ComponentType::Monster)) {
        bool isOnItsWay = e.ai().state == Monster::STATE_CARRIED;  // neither wild nor kept yet
        if (IsAnimal(e) && !e.hasAlly() && !IsExhibited(e) && !isOnItsWay)
            (e.monster().Check(Monster::FLAG_KEPT) ? kept_ : wild_).push_back(&e);
    }
    for (Entity& e : world.GetSubSet(ComponentType::Facility))
        if (IsChip(&e, Chip::CATEGORY_FEED)) feeds_.push_back(&e);
    world.AddEventHandler<&AnimalSystem::OnPlaceMapChips>(EventType::PlaceMapChips, this);
    world.AddEventHandler<&AnimalSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
    world.AddEventHandler<&AnimalSystem::OnMonsterDown>(EventType::MonsterDown, this);
}

void AnimalSystem::Update(int) {
    constexpr int kEvery = 100;
    loopCounter_ = (loopCounter_ + 1) % INT32_MAX;
    if (loopCounter_ % kEvery != 0) return;
    for (Entity* feed : feeds_)
        if (IsAlive(feed) && feed->hasFacility()) Attract(*feed);
}

// If the town has a zoo, one of the animals at each feeding place is an animal for the zoo.
void AnimalSystem::Attract(Entity& feed) {
    constexpr int kAtOnce = 3;
    FacilityComponent& facility = feed.facility();
    int pastoral = 0, forShow = 0;
    for (const Entity* animal : wild_)
        if (ComesFrom(*animal, feed)) (Suits(*animal, true) ? forShow : pastoral)++;
    if (facility.isUseCountLocked() || pastoral + forShow >= kAtOnce) return;
    bool forZoo = forShow == 0 && world_.system<LandSystem>().IsThereLandOfCategory(
                                      facility.belongTown, HouseData::CATEGORY_ZOO);
    if (!GenerateAnimal(At(feed), feed, forZoo)) return;
    Param::AddValue(&feed, Param::UseCount, 1);
    if (Param::GetRate(&feed, Param::UseCount) > 99)
        facility.FlagOn(FacilityComponent::FLAG_USE_COUNT_LOCK);
}

Entity* AnimalSystem::GenerateAnimal(Location cell, Entity& feed, bool forZoo) {
    const MonsterData* data =
        EnemyBaseSystem::ChooseMonsterData(world_, cell, MonsterData::TYPE_ANIMAL, forZoo);
    const Entity* area = world_.system<AreaSystem>().GetArea(cell.x, cell.y);
    if (!data || !IsAlive(area)) return nullptr;
    int level = area->area().GetData().level;
    Entity& animal = *world_.CreateAnimal(
        {.id = data->id, .at = cell, .dir = 2, .level = level, .maxLevel = level}, &feed);
    animal.AddModifyAnimation({.type = ModifyAnimationComponent::Type::Pop, .maxFrame = 20});
    AISystem::ChangeState(animal, Monster::STATE_PATROL, 0);
    wild_.push_back(&animal);
    const PositionComponent& p = animal.position();
    world_.CreateEffect({p.x, 30, p.z}, EffectIds::PUFF);
    return &animal;
}

Entity* AnimalSystem::SearchFeedWithAnimals(bool forZoo) const {
    if (feeds_.empty()) return nullptr;
    Entity* feed = Random::Pick(feeds_);
    bool visited = std::ranges::any_of(wild_, [&](const Entity* animal) {
        return Suits(*animal, forZoo) && ComesFrom(*animal, *feed);
    });
    return visited ? feed : nullptr;
}

Entity* AnimalSystem::GetNearestAnimal(const Entity& to, bool forZoo) const {
    return Nearest(wild_, At(to), INT_MAX,
                   [&](const Entity& animal) { return Suits(animal, forZoo); });
}

void AnimalSystem::CaptureAnimal(Entity& animal) {
    animal.monster().On(Monster::FLAG_KEPT);
    std::erase(wild_, &animal);
}

void AnimalSystem::RemoveKeptAnimal(const Entity& animal) {
    if (!std::erase(kept_, &animal)) return;
    Location at = At(animal);
    Entity* pasture = MapSystem::GetMapChip(world_, at.x, at.y, true);
    if (IsChip(pasture, Chip::CATEGORY_PASTURE)) Param::SetValue(pasture, Param::Animal, 0);
}

Entity* AnimalSystem::GetKeptAnimal(Location cell) const {
    for (Entity* e : world_.system<CellCullingSystem>().GetCellEntities(cell.x, cell.y))
        if (IsAlive(e) && IsAnimal(*e) && IsKept(*e)) return e;
    return nullptr;
}

void AnimalSystem::Vanish(Entity& animal, int height) {
    const PositionComponent& p = animal.position();
    animal.world().CreateEffect({p.x, p.y + float(height), p.z}, EffectIds::PUFF);
    animal.AddGarbage({1});
}

void AnimalSystem::OnPlaceMapChips(const Entities& chips) {
    for (Entity* chip : chips)
        if (IsChip(chip, Chip::CATEGORY_FEED)) feeds_.push_back(chip);
}

// The animal of a destroyed pasture disappears.
void AnimalSystem::OnDestructMapChips(const Entities& chips, bool) {
    for (Entity* chip : chips) {
        if (IsChip(chip, Chip::CATEGORY_FEED)) std::erase(feeds_, chip);
        if (!IsChip(chip, Chip::CATEGORY_PASTURE)) continue;
        if (Entity* animal = GetKeptAnimal(At(*chip))) {
            Vanish(*animal);
            RemoveKeptAnimal(*animal);
        }
    }
}

void AnimalSystem::OnMonsterDown(Entity* animal, Entity*) {
    std::erase(wild_, animal);
    if (animal) RemoveKeptAnimal(*animal);
}

}  // namespace game
