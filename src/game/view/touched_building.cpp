#include "game/view/touched_building.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <optional>

#include "base/deref.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/map_system.h"
#include "game/view/projection.h"
#include "game/view/render_system.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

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

// The depth of a building at this point, relative to its drawing point. Nothing: its picture is
// transparent there, so that the player sees what is behind it.
std::optional<int> DepthAt(const Entity& building, Pos at) {
    const SebComponent& look = building.seb();
    const ResourceManager* own = AppData::GetResourceManager(look.res);
    if (!own) return {};
    const Seb& seb = Deref(own->seb[look.id].get());
    int frame = building.hasSyncAnimation() ? seb.GetCurFrame() : look.frame;
    frame = std::min(frame, seb.GetMaxFrame() - 1);
    const ImageComponent* other = building.findImage();
    for (int layer = 0; layer < seb.GetLayersNum(); layer++) {
        if (look.layer() != -1 && !std::ranges::count(look.layers, layer)) continue;
        auto part = seb.GetSprite(frame, layer);
        if (!part || !Rect{part->transX, part->transY, part->w, part->h}.Contains(at.x, at.y))
            continue;
        int x = at.x - part->transX, y = at.y - part->transY;
        if (part->reverseU) x = part->w - 1 - x;
        int set = other ? RenderSystem::ValueOf(other->resIds, layer) : -1;
        int picture = other ? RenderSystem::ValueOf(other->texIds, layer) : -1;
        const ResourceManager* pictures = set >= 0 ? AppData::GetResourceManager(set) : own;
        if (picture == -1) pictures = own, picture = part->texId;
        if (!pictures || size_t(picture) >= pictures->img.size()) continue;
        if (!pictures->GetImage(picture)->GetARGBPixel(part->u + x, part->v + y)) continue;
        const MapChipRectComponent* area = building.findMapChipRect();
        const MapComponent& map = building.world().map();
        int strip = (at.x - part->transX) / map.stepX;
        return building.depth().depth - (area ? RenderSystem::StripBehind(*area, map, strip) : 0);
    }
    return {};
}

}  // namespace

Location TouchedCell(World& world, const Vector2D<int>& point) {
    const MapComponent& map = world.map();
    return Coordinate::IsometricToCellLocation(point.x, point.y, map.stepX, map.stepZ);
}

Entity* TouchedCharacter(World& world, const Vector2D<int>& point) {
    Entity* human = FindHit(world.GetSubSet(ComponentType::Human), point);
    return human ? human : FindHit(world.GetSubSet(ComponentType::Monster), point);
}

Entity* TouchedBuilding(World& world, const Vector2D<int>& point) {
    if (TouchedCharacter(world, point)) return nullptr;  // a character is in front of the building
    if (Entity* seen = BuildingSeenAt(world, point)) return seen;
    Location cell = TouchedCell(world, point);
    return MapSystem::GetMapChip(world, cell.x, cell.y, true);
}

Entity* BuildingSeenAt(World& world, const Vector2D<int>& point) {
    Entity* foremost = nullptr;
    int nearest = 0;
    for (Entity* e : world.visibleEntities()) {
        if (!IsAlive(e) || !e->hasFacility() || !e->hasMapChip() || !e->hasSeb()) continue;
        const MapChipData& chip = e->mapChip().GetData();
        if (chip.layer == MapChipData::LAYER_BOTTOM || chip.type == MapChipData::TYPE_FLOOR)
            continue;
        Pos at = AppData::ToScreenPos(e, false);
        auto depth = DepthAt(*e, {point.x - at.x, point.y - at.y});
        if (depth && (!foremost || *depth > nearest)) foremost = e, nearest = *depth;
    }
    return foremost;
}

}  // namespace game
