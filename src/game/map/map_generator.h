#pragma once
#include <functional>

#include "game/map/terrain.h"

namespace game {
struct MapChipData;

struct IMapGenerator {
    virtual ~IMapGenerator() = default;
    virtual Map Generate(int width, int height) = 0;
};

// An island that has grown by itself, for worlds without a painted one: land and water settle down
// in fifty steps, and each part of the map has its own kind of land.
class CellularAutomatonMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;

    // ---- Its steps, for grids of states by row and column. 0 is dead.
    // Dead, but for what `func` gives to the cells that lie at least `margin` from all edges; the
    // second form makes it from a part of another grid.
    static Lands CreateInitialStates(int width, int height, int margin,
                                     const std::function<int()>& func);
    static Lands CreateInitialStates(const Lands& source, int sxi, int syi, int width, int height,
                                     int margin, const std::function<int(int)>& func);
    static void CopyStates(const Lands& source, Lands& dest, int sxi, int syi, int width,
                           int height);
    // So many steps over a part of a grid, whose edge stays. What changes is already seen by the
    // cells after it.
    static Lands Simulate(const Lands& initialStates, int sxi, int syi, int width, int height,
                          int alive, int immutable, int itelation);
    static int GetState(const Lands& states, int xi, int yi, int alive, int immutable);
    // A cell that stands alone among others becomes one of them.
    static void AdjustState(Lands& states, int xi, int yi, int alive, int dead);
    // Of the up to four neighbours
    static bool CheckNeighborAll(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate);
    static bool CheckNeighborAny(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate);
    static void FillWaterWithGround(Lands& states, int xi, int yi, const MapChipData& facility);
};

// A round island of turf and rocks with a hill in its corner, for maps of more than 200 cells.
class RandomMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;
};

}  // namespace game
