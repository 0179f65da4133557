/*
 * Declares the record of the dungeon table, with number ranges as pairs of minimum and maximum and
 * triple-nested number lists for enemies and treasures.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct DungeonData : BaseData {
    enum Flag : int { FLAG_ENDLESS = 1 };

    // Columns
    std::string name;
    int distance = 0, minExtraLv = 0, maxExtraLv = 0, defeatCountMaxExtraLv = 0, enemyRate = 0,
        treasureRate = 0, minEnemyHitCount = 0, maxEnemyHitCount = 0, minTreasureHitCount = 0,
        maxTreasureHitCount = 0, monsterTerrain = 0;
    Ints3 enemyTable, treasureTable;
    int boss = 0, rewardTreasure = 0;
};

}  // namespace game
