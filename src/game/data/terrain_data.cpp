/*
 * Supplies one shared record for the absence of terrain, built on the first call, with −1 in five
 * columns.
 */
#include "game/data/terrain_data.h"

namespace game {

const TerrainData& TerrainData::nullData() {
    static const TerrainData data = [] {
        TerrainData none;
        none.type = none.natureId = none.natureGroupId = none.weaponId = none.monsterGroupId = -1;
        none.shoesImg = -2;
        return none;
    }();
    return data;
}

}  // namespace game
