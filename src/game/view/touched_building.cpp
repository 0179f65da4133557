#include "game/view/touched_building.h"

#include <algorithm>
#include <climits>
#include <cstdlib>
#include <optional>

#include "base/deref.h"
#include "game/ai/recover.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/common/resource_sets.h"
#include "game/data/map_chip_data.h"
#include "game/ecs/components/depth_component.h"
#include "game/ecs/components/image_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/senses.h"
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

// The building that a picture belongs to, or null. Carpets and the ground are found by their cells.
// Goods on a store, the posts of a palisade and the leaves of a door have pictures of their own.
Entity* BuildingOf(Entity& picture) {
    using Chip = MapChipData;
    if (!picture.hasSeb() || !picture.hasCell() || !picture.hasDepth() || picture.hasInvisible())
        return nullptr;
    if (picture.hasMapChip() && picture.hasFacility()) {
        const Chip& chip = picture.mapChip().GetData();
        return chip.layer == Chip::LAYER_BOTTOM || chip.type == Chip::TYPE_FLOOR ? nullptr
                                                                                 : &picture;
    }
    Location at = At(picture);
    Entity* below = MapSystem::GetMapChip(picture.world(), at.x, at.y, true);
    if (!IsAlive(below) || !below->hasMapChip() || below == &picture) return nullptr;
    const Chip& chip = below->mapChip().GetData();
    bool isGoods =
        picture.hasMaterial() || picture.hasProduct() || picture.hasTreasure() ||
        (picture.hasMapChip() && picture.mapChip().GetData().type == Chip::TYPE_MATERIAL);
    bool isPart = isGoods
                      ? chip.category == Chip::CATEGORY_WAREHOUSE
                      : picture.seb().res == AppData::RSRES_WALL &&
                            (chip.type == Chip::TYPE_BARRIER || chip.type == Chip::TYPE_ENTRANCE ||
                             chip.type == Chip::TYPE_BARRIER_ENTRANCE);
    return isPart ? below : nullptr;
}

// The depth of a picture at this point, relative to its drawing point. Nothing: it is transparent
// there, so that the player sees what is behind it.
std::optional<int> DepthAt(const Entity& picture, Pos at) {
    const SebComponent& look = picture.seb();
    const ResourceManager* own = AppData::GetResourceManager(look.res);
    if (!own) return {};
    const Seb& seb = Deref(own->seb[look.id].get());
    int frame = picture.hasSyncAnimation() ? seb.GetCurFrame() : look.frame;
    frame = std::min(frame, seb.GetMaxFrame() - 1);
    const ImageComponent* other = picture.findImage();
    bool all = look.layers.size() == 1 && look.layer() == -1;
    for (int layer = 0; layer < seb.GetLayersNum(); layer++) {
        if (!all && !std::ranges::count(look.layers, layer)) continue;
        auto part = seb.GetSprite(frame, layer);
        if (!part || !Rect{part->transX, part->transY, part->w, part->h}.Contains(at.x, at.y))
            continue;
        int x = at.x - part->transX, y = at.y - part->transY;
        if (part->reverseU) x = part->w - 1 - x;
        int set = other ? other->resIds.OfLayer(layer) : -1;
        int image = other ? other->texIds.OfLayer(layer) : -1;
        const ResourceManager* pictures = set >= 0 ? AppData::GetResourceManager(set) : own;
        if (image == -1) pictures = own, image = part->texId;
        if (!pictures || size_t(image) >= pictures->img.size()) continue;
        if (!pictures->GetImage(image)->GetARGBPixel(part->u + x, part->v + y)) continue;
        const MapChipRectComponent* area = picture.findMapChipRect();
        const MapComponent& map = picture.world().map();
        int strip = (at.x - part->transX) / map.stepX;
        return picture.depth().depth - (area ? RenderSystem::StripBehind(*area, map, strip) : 0);
    }
    return {};
}

struct Seen {
    Entity* building = nullptr;
    int depth = 0;
};

// The frontmost building with a visible pixel at the point. The window above a cave is a part of
// it.
Seen SeenAt(World& world, Pos point) {
    if (const auto* caves = world.findSystem<DungeonConquestSystem>())
        if (Entity* cave = caves->CaveOfWindow(point)) return {cave, INT_MAX};
    Seen foremost;
    for (Entity* e : world.visibleEntities()) {
        Entity* building = IsAlive(e) ? BuildingOf(*e) : nullptr;
        if (!building) continue;
        Pos at = AppData::ToScreenPos(e, false);
        auto depth = DepthAt(*e, {point.x - at.x, point.y - at.y});
        if (depth && (!foremost.building || *depth > foremost.depth)) foremost = {building, *depth};
    }
    return foremost;
}

// If characters overlap, the one whose middle is nearest to the finger counts. Nobody is touched
// who stands behind the building under the finger. The mark over somebody wounded counts, too, and
// a tent is whoever sleeps in it.
Entity* FindHit(Subset& subset, Pos tap) {
    constexpr int kHalfWidth = 20, kHead = 35, kMark = 74, kMiddle = 15, kBelow = 5;
    Entity* nearest = nullptr;
    int best = INT_MAX;
    for (Entity& entity : subset) {
        if (!entity.hasPosition() || IsInside(entity)) continue;
        Pos feet = AppData::ToScreenPos(&entity, false);
        int dx = tap.x - feet.x, dy = tap.y - feet.y;
        bool isDown = entity.hasHuman() && Ai::LiesWounded(entity);
        if (std::abs(dx) >= kHalfWidth || dy <= -(isDown ? kMark : kHead) || dy >= kBelow) continue;
        int distance = dx * dx + (dy + kMiddle) * (dy + kMiddle);
        auto isCovered = [&](Pos at) {
            Seen seen = SeenAt(entity.world(), at);
            return seen.building && entity.hasDepth() && seen.depth > entity.depth().depth;
        };
        if (distance < best && !(isCovered(tap) && isCovered({feet.x, feet.y - kMiddle})))
            best = distance, nearest = &entity;
    }
    return nearest;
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
    return SeenAt(world, point).building;
}

bool IsBehindBuilding(World& world, Location cell, Pos at) {
    constexpr int kRows = 5;  // that the highest building covers
    const MapComponent& map = world.map();
    const Entity* own = MapSystem::GetMapChipBuild(map, cell.x, cell.y);
    for (int row = 0; row < kRows; row++)
        for (Location ahead : {Location{row, row + 1}, {row + 1, row}, {row + 1, row + 1}}) {
            Entity* e = MapSystem::GetMapChipBuild(map, cell.x + ahead.x, cell.y + ahead.y);
            if (!IsAlive(e) || e == own || BuildingOf(*e) != e) continue;
            Pos foot = AppData::ToScreenPos(e, true);
            if (DepthAt(*e, {at.x - foot.x, at.y - foot.y})) return true;
        }
    return false;
}

}  // namespace game
