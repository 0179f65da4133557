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

bool StandsOnGround(const Entity& entity) {
    constexpr int kMayNot = HumanComponent::FLAG_HEIGHT_NO_EFFECT | HumanComponent::FLAG_HORSE;
    const HumanComponent* human = entity.findHuman();
    return !human || !human->Check(kMayNot) ||
           (!human->Check(HumanComponent::FLAG_HEIGHT_NO_EFFECT) &&
            !AISystem::CanMoveInAir(entity));
}

// Furniture is used, not climbed.
int HeightOfChildren(const CellComponent& cell, const Entity& above) {
    int height = 0;
    if (cell.children.empty()) return height;
    bool isHuman = above.hasHuman();
    for (const Entity* child : cell.children) {
        if (!child || !child->hasMapChip()) continue;
        const MapChipData& data = child->mapChip().GetData();
        if (!(isHuman && data.type == MapChipData::TYPE_FURNITURE) &&
            !data.Check(MapChipData::FLAG_WALKING_HEIGHT_IGNORE))
            height += data.height;
    }
    return height;
}

}  // namespace

void HeightSystem::Init(World& world) {
    using namespace ComponentType;
    subset_ = &world.GetSubSet(
        Filter::And(Position, Cell, Speed).Nor(MapChip, Projectile, Effect, Product, Treasure));
}

void HeightSystem::Update(int) {
    const MapComponent& map = world_.map();
    subset_->Each([&](Entity& entity, PositionComponent& position, CellComponent& cell) {
        if (!StandsOnGround(entity)) return;
        const Entity* ground = MapSystem::GetMapChip(map, cell.xi, cell.yi, false);
        if (!IsAlive(ground)) {
            position.y = 0;
            return;
        }
        const MapChipData& data = ground->mapChip().GetData();
        if (data.Check(MapChipData::FLAG_WALKING_HEIGHT_IGNORE)) return;
        position.y =
            ground->position().y + float(data.height + HeightOfChildren(ground->cell(), entity));
    });
}

}  // namespace game
