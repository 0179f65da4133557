#include "game/map/replace_system.h"

#include "game/ecs/components/map_chip_rect_component.h"
#include "game/ecs/world.h"
#include "game/map/chip_replace_system.h"
#include "game/town/town_system.h"

namespace game {

// The first one waits on a free spot meanwhile.
bool ReplaceSystem::ReplaceChip(Entity& first, Entity& second) {
    const Rect a = first.mapChipRect().ToRect(), b = second.mapChipRect().ToRect();
    if (&first == &second || a.width != b.width || a.height != b.height) return false;
    auto& carry = world_.system<ChipReplaceSystem>();
    auto move = [&](Entity& e, Location to) {
        carry.SetSrcFacility(&e);
        bool moved = carry.PlaceChip(to);
        carry.SetSrcFacility(nullptr);
        return moved;
    };
    for (Location spot : world_.system<TownSystem>().EnumerateLocationsOfTownTerritory()) {
        bool overlaps = std::abs(spot.x - a.x) < a.width && std::abs(spot.y - a.y) < a.height;
        if (overlaps || !move(first, spot)) continue;
        if (move(second, {a.x, a.y}) && move(first, {b.x, b.y})) return true;
        move(second, {b.x, b.y});
        move(first, {a.x, a.y});
        return false;
    }
    return false;
}

}  // namespace game
