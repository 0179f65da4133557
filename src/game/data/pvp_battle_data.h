#pragma once
#include "game/data/base_data.h"

namespace game {

struct PvPBattleData : BaseData {
    // Columns
    std::string title;
    int levelUpBorder = 0, levelDownBorder = 0, plusPointBase = 0, minusPointBase = 0;
    Ints2 bonusItem;

    static PvPBattleData* GetData(int rank);
    static int Known(int rank);                              // the nearest one that there is
    static int GetExp(bool win, int myrank, int tagetrank);  // points that a match brings
    static int GetRate(int rank, int point);  // percent of the way to the next border
};

}  // namespace game
