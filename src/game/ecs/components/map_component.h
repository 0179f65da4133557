#pragma once
#include <cstdint>

#include "game/ecs/entity.h"

namespace game {

// How a cell has changed since the island was created.
enum class ModifyState : int8_t {
    None,        // no change: created again from the original island at every start
    Serialized,  // its chips are saved
    NewGround,   // plain ground: created again at every start
};

struct MapComponent {
    int width = 0, height = 0;          // in cells
    int sizeW = 0, sizeH = 0;           // size of a cell on the screen
    int stepX = 0, stepZ = 0;           // size of a cell in the world
    int areaWidth = 0, areaHeight = 0;  // size of an area in cells
    List<Entities> areas;               // index: row, then column
    List<ModifyState> modifyStates;     // index: xi + yi × width
    List<Entities> mapChips;            // rebuilt: ground chips; index: row, then column

    // The number of a cell. Cells just outside of the map have numbers, too.
    int GetCellKey(int xi, int yi) const { return xi + yi * 2 * width; }
    int GetXiFromKey(int key) const { return key % (2 * width); }
    int GetYiFromKey(int key) const { return key / (2 * width); }
    bool Contains(int xi, int yi) const { return xi >= 0 && yi >= 0 && xi < width && yi < height; }

    void Saved(auto& io);  // former_layouts.h
};

}  // namespace game
