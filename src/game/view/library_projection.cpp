#include "game/view/library_projection.h"

#include "game/ecs/components/map_component.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"

namespace game {

Pos AppData::GetIsometric(int xi, int yi) {
    const MapComponent& map = Worlds::Instance().Main.map();
    return {(xi - yi) * map.stepX, (xi + yi) * map.stepZ};
}

Pos AppData::GetCellCenter(int xi, int yi, int offsetX, int offsetY) {
    const MapComponent& map = Worlds::Instance().Main.map();
    Pos corner = GetIsometric(xi, yi);
    return {corner.x + (offsetX - offsetY) * 2 + map.stepX,
            corner.y + offsetX + offsetY + map.stepZ};
}

}  // namespace game
