#pragma once
#include <array>
#include <cstdint>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/game.h"

namespace game {

// A number for each cell, which changes whenever a map chip has come there, gone or moved. Cells
// that are 64 apart share a number, so this class need not know the size of the map.
class ChipRevisions {
  public:
    ChipRevisions() { numbers_.fill(1); }

    uint32_t At(morvo::Location cell) const { return numbers_[Place(cell.x, cell.y)]; }
    void OnChange(const morvo::Rect& cells) {
        for (int y = cells.y; y < cells.Bottom(); y++)
            for (int x = cells.x; x < cells.Right(); x++) numbers_[Place(x, y)]++;
    }

  private:
    static constexpr unsigned kSide = 64;
    static size_t Place(int x, int y) { return unsigned(x) % kSide + unsigned(y) % kSide * kSide; }

    std::array<uint32_t, kSide * kSide> numbers_;
};

}  // namespace game
