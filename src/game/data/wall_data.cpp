/*
 * Builds the null record on the first call and returns the same object afterwards.
 */
#include "game/data/wall_data.h"

namespace game {

const WallData& WallData::nullData() {
    static const WallData data = [] {
        WallData none;
        none.img = none.seb = -1;
        return none;
    }();
    return data;
}

}  // namespace game
