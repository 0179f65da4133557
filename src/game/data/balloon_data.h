#pragma once
#include "game/data/balloon_flags.h"
#include "game/data/base_data.h"

namespace game {

struct BalloonData : BaseData {
    // Columns
    std::string text;
    int flag2 = 0;

    bool CheckFlag(BalloonFlags situation) const;
    static BalloonData* GetRandData(BalloonFlags situation);  // null: no line fits
};

}  // namespace game
