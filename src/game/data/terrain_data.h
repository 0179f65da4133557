/*
 * Describes one kind of terrain by its table columns and offers a shared null record, so that
 * callers can hold a reference even where there is none.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct TerrainData : BaseData {
    enum Category : int {
        CATEGORY_TERRAIN,
        CATEGORY_NATURE,
        CATEGORY_DANGEON,
        CATEGORY_LOG_BRIDGE
    };
    // Single bits that can be combined: 5 is FLAG_ANIMATION together with FLAG_HUMAN.
    enum Flag : int { FLAG_ANIMATION = 1, FLAG_GROW_NATURE = 2, FLAG_HUMAN = 4 };

    // Columns
    int type = 0, category = 0, natureId = 0, natureGroupId = 0, res = 0, img = 0, seb = 0,
        frame = 0, res2 = 0, shoesImg = 0, dataId = 0, weaponId = 0;
    Ints materialPoints;
    int monsterGroupId = 0, dropGroupId = 0, materialDropRate = 0, itemDropRate = 0, minDropNum = 0,
        maxDropNum = 0, hp = 0, appearRate = 0;

    static const TerrainData& nullData();
};

}  // namespace game
