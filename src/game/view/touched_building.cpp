#include "game/view/touched_building.h"

#include "base/numbers.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/view/projection.h"
#include "game/view/sprite_drawing.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// Whether a tap meets somebody's body.
bool IsHit(const Entity& entity, Pos tap) {
    if (!entity.hasPosition() || entity.hasInvisible()) return false;
    constexpr int kSize = 40, kAbove = 35;
    Pos feet = AppData::ToScreenPos(&entity, false);
    int left = feet.x - kSize / 2, top = feet.y - kAbove;
    return tap.x > left && tap.x < left + kSize && tap.y > top && tap.y < top + kSize;
}

Entity* FindHit(Subset& subset, Pos tap) {
    for (Entity& entity : subset)
        if (IsHit(entity, tap)) return &entity;
    return nullptr;
}

}  // namespace

Entity* TouchedCharacter(World& world, const Vector2D<int>& point) {
    Entity* resident = FindHit(world.GetSubSet(ComponentType::Resident), point);
    return resident ? resident : FindHit(world.GetSubSet(ComponentType::Monster), point);
}

Entity* TouchedBuilding(World& world, const Vector2D<int>& point) {
    if (TouchedCharacter(world, point)) return nullptr;  // who stands before it
    const MapComponent& map = world.map();
    Location cell = Coordinate::IsometricToCellLocation(point.x, point.y, map.stepX, map.stepZ);
    Entity* touched = MapSystem::GetMapChip(map, cell.x, cell.y, true);
    if (IsAlive(touched) && touched->hasMapChip() && touched->hasFacility()) return touched;

    Entity* foremost = nullptr;
    for (Entity* e : world.visibleEntities()) {
        if (!IsAlive(e) || !e->hasFacility() || !e->hasMapChip() || !e->hasSeb() ||
            e->mapChip().GetData().layer == MapChipData::LAYER_BOTTOM)
            continue;
        const ResourceManager* set = AppData::GetResourceManager(e->seb().res);
        if (!set) continue;
        Rect picture = GetSpriteRect(*set, e->seb().id, e->seb().frame);
        const PositionComponent& at = e->position();
        int x = point.x - ToInt(at.x - at.z), y = point.y - ToInt((at.x + at.z) / 2 + at.y);
        bool hit = picture.Contains(x, y);
        if (hit && (!foremost || e->depth().depth > foremost->depth().depth)) foremost = e;
    }
    return foremost ? foremost : touched;
}

}  // namespace game
