/*
 * Sets the vertical position of moving entities from the cell they are in. Update skips those that
 * do not stand on the ground, then takes the cell's height from a cache that calls GroundAt when
 * it needs a value. People and other entities get separate heights, because furniture raises only
 * the others.
 */
#include "game/map/height_system.h"

#include "game/ai/ai_system.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/cell_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"

namespace game {
namespace {

// Entities that are not people always pass. FLAG_HEIGHT_NO_EFFECT rules a person out, while
// FLAG_HORSE does so only if AISystem::CanMoveInAir holds.
bool StandsOnGround(const Entity& entity) {
    constexpr int kMayNot = HumanComponent::FLAG_HEIGHT_NO_EFFECT | HumanComponent::FLAG_HORSE;
    const HumanComponent* human = entity.findHuman();
    return !human || !human->Check(kMayNot) ||
           (!human->Check(HumanComponent::FLAG_HEIGHT_NO_EFFECT) &&
            !AISystem::CanMoveInAir(entity));
}

// Furniture does not count: people use it but do not climb it.
int HeightOfChildren(const CellComponent& cell, bool forPeople) {
    int height = 0;
    for (const Entity* child : cell.children) {
        if (!child || !child->hasMapChip()) continue;
        const MapChipData& data = child->mapChip().GetData();
        if (!(forPeople && data.type == MapChipData::TYPE_FURNITURE) &&
            !data.Check(MapChipData::FLAG_WALKING_HEIGHT_IGNORE))
            height += data.height;
    }
    return height;
}

}  // namespace

void HeightSystem::Init(World& world) {
    using namespace ComponentType;
    ground_ = {};
    subset_ = &world.GetSubSet(
        Filter::And(Position, Cell, Speed).Nor(MapChip, Projectile, Effect, Product, Treasure));
}

HeightSystem::Ground HeightSystem::GroundAt(Location at) const {
    const Entity* chip = MapSystem::GetMapChip(world_.map(), at.x, at.y, false);
    // Without a living chip the height is 0 and still counts, so walkers are set to 0 rather than
    // left as they are.
    if (!IsAlive(chip)) return {};
    const MapChipData& data = chip->mapChip().GetData();
    if (data.Check(MapChipData::FLAG_WALKING_HEIGHT_IGNORE)) return {.counts = false};
    // A chip at y 10 with height 0 that carries furniture of height 5 gives 10 for people and 15
    // for others.
    float height = chip->position().y + float(data.height);
    return {.forPeople = height + float(HeightOfChildren(chip->cell(), true)),
            .forOthers = height + float(HeightOfChildren(chip->cell(), false))};
}

void HeightSystem::Update(int) {
    const MapComponent& map = world_.map();
    subset_->Each([&](Entity& entity, PositionComponent& position, CellComponent& cell) {
        if (!StandsOnGround(entity)) return;
        Location at = {cell.xi, cell.yi};
        Ground ground;
        // Outside the map the default Ground remains, which puts the entity at height 0.
        if (map.Contains(at.x, at.y))
            ground = ground_.Get(world_, at, [&] { return GroundAt(at); });
        if (ground.counts) position.y = entity.hasHuman() ? ground.forPeople : ground.forOthers;
    });
}

}  // namespace game
