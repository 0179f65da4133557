#pragma once
#include "game/game.h"

namespace game {

// A record that is given as a prize.
struct TreasureInfo {
    int DataType = 0, DataId = 0;
    bool operator==(const TreasureInfo&) const = default;
    void Saved(auto& io) { io(DataType, DataId); }
};

// A possible content of a treasure box.
struct TreasureChance {
    TreasureInfo Info;
    int Rate = 0, MinNum = 0, MaxNum = 0;
};

// A thing that was in a treasure box.
struct TreasureResult {
    TreasureInfo Info;
    int Num = 0;
    void Saved(auto& io) { io(Info, Num); }
};

}  // namespace game
