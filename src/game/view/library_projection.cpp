/*
 * Converts places and cells to points of the picture. The ToScreenPos variants pass world
 * coordinates on to the projection, while the functions for cells calculate directly with the
 * steps of the main world's map.
 */
#include "game/view/library_projection.h"

#include "game/ecs/components/map_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/view/projection.h"

namespace game {

Pos AppData::ToScreenPos(World& world, const PositionComponent* p, bool camera) {
    return p ? ToScreenPos(world, p->x, p->y, p->z, camera) : Pos();
}
Pos AppData::ToScreenPos(World& world, int xi, int yi, int stepX, int stepZ, bool camera) {
    return ToScreenPos(world, float(xi * stepX), 0, float(yi * stepZ), camera);
}
Pos AppData::PositionComponentToScreenPos(World& world, const PositionComponent* p, bool camera) {
    return p ? TopViewToScreenPos(world, p->x, p->y, p->z, camera) : Pos();
}

Pos AppData::GetIsometric(int xi, int yi) {
    const MapComponent& map = Worlds::Instance().Main.map();
    return {(xi - yi) * map.stepX, (xi + yi) * map.stepZ};
}

Pos AppData::GetCellCenter(int xi, int yi, int offsetX, int offsetY) {
    const MapComponent& map = Worlds::Instance().Main.map();
    Pos corner = GetIsometric(xi, yi);
    // One step down from the upper corner is the middle. With steps of 28 and 14, cell (3, 1) has
    // its corner at (56, 56) and its middle at (84, 70).
    return {corner.x + (offsetX - offsetY) * 2 + map.stepX,
            corner.y + offsetX + offsetY + map.stepZ};
}

}  // namespace game
