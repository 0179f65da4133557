#pragma once
#include <cstdint>

#include "game/ecs/entity.h"

namespace game {

// What has been done to a cell since the island was made.
enum class ModifyState : int8_t {
    None,        // nothing: made again from the island's plan at every start
    Serialized,  // its chips are saved
    NewGround,   // plain ground: some ground is made at every start
};

struct MapComponent {
    int width = 0, height = 0;          // in cells
    int sizeW = 0, sizeH = 0;           // a cell on the screen
    int stepX = 0, stepZ = 0;           // a cell in the world
    int areaWidth = 0, areaHeight = 0;  // an area, in cells
    List<Entities> areas;               // by row and column
    List<ModifyState> modifyStates;     // by xi + yi × width
    List<Entities> mapChips;            // rebuilt: the ground chips, by row and column

    // Cells as one number, also those close around the map.
    int GetCellKey(int xi, int yi) const { return xi + yi * 2 * width; }
    int GetXiFromKey(int key) const { return key % (2 * width); }
    int GetYiFromKey(int key) const { return key / (2 * width); }
    bool Contains(int xi, int yi) const { return xi >= 0 && yi >= 0 && xi < width && yi < height; }

    void Saved(auto& io);  // former_layouts.h
};

}  // namespace game
