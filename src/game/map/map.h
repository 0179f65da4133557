#pragma once
#include <array>
#include <span>

#include "base/list.h"
#include "game/game.h"
#include "io/stream.h"

namespace game {

// The original island: one ground chip for each cell.
struct Map {
    struct Cell {
        int terrain = 0;  // from the map's author; the game uses the chip
        int texId = 0;    // may differ from the picture of the chip's record
        int seb = 0;
        int noAnimation = 1;
        int dataId = 0;  // id of the chip
    };
    List<List<Cell>> chips;   // index: row, then column
    List<List<int>> heights;  // steps; the first raises the ground by 10, each further one by 20

    bool Contains(int xi, int yi) const {
        return yi >= 0 && yi < int(chips.size()) && xi >= 0 && xi < int(chips[yi].size());
    }
};

// Throws an error that tells what is wrong if the file is not a valid map.
Map ReadMapData(std::span<const uint8_t> bytes);
Bytes WriteMapData(const Map& map);

}  // namespace game
