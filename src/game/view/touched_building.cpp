#include "game/view/touched_building.h"

#include <climits>
#include <cstdlib>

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

// If characters overlap, the one whose middle is nearest to the finger counts.
Entity* FindHit(Subset& subset, Pos tap) {
    constexpr int kHalfWidth = 20, kHead = 35, kMiddle = 15, kBelow = 5;
    Entity* nearest = nullptr;
    int best = INT_MAX;
    for (Entity& entity : subset) {
        if (!entity.hasPosition() || entity.hasInvisible()) continue;
        Pos feet = AppData::ToScreenPos(&entity, false);
        int dx = tap.x - feet.x, dy = tap.y - feet.y;
        if (std::abs(dx) >= kHalfWidth || dy <= -kHead || dy >= kBelow) continue;
        int distance = dx * dx + (dy + kMiddle) * (dy + kMiddle);
        if (distance < best) best = distance, nearest = &entity;
    }
    return nearest;
}

}  // namespace

Entity* TouchedCharacter(World& world, const Vector2D<int>& point) {
    Entity* human = FindHit(world.GetSubSet(ComponentType::Human), point);
    return human ? human : FindHit(world.GetSubSet(ComponentType::Monster), point);
}

Entity* TouchedBuilding(World& world, const Vector2D<int>& point) {
    if (TouchedCharacter(world, point)) return nullptr;  // a character is in front of the building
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
