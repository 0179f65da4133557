#pragma once
#include "game/game.h"

namespace morvo {
class InputStream;
class OutputStream;
}  // namespace morvo

namespace game {

// A record that is given as a prize.
struct TreasureInfo {
    int DataType = 0, DataId = 0;
    bool operator==(const TreasureInfo&) const = default;
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

// What a treasure box may hold.
struct TreasureChance {
    TreasureInfo Info;
    int Rate = 0, MinNum = 0, MaxNum = 0;
};

// What it did hold.
struct TreasureResult {
    TreasureInfo Info;
    int Num = 0;
    void Serialize(OutputStream& out) const;
    void Deserialize(InputStream& in);
};

}  // namespace game
