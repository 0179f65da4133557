#pragma once
#include "game/data/base_data.h"

namespace game {

struct PvPBattleData : BaseData {
    // Columns
    std::string title;
    int levelUpBorder = 0, levelDownBorder = 0, plusPointBase = 0, minusPointBase = 0;
    Ints2 bonusItem;

    static PvPBattleData* GetData(int rank);
    static int Known(int rank);                              // the nearest existing rank
    static int GetExp(bool win, int myrank, int tagetrank);  // points for a match
    static int GetRate(int rank, int point);                 // progress to the next rank in percent
};

}  // namespace game
