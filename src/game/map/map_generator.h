#pragma once
#include <functional>

#include "game/map/terrain.h"

namespace game {
struct MapChipData;

struct IMapGenerator {
    virtual ~IMapGenerator() = default;
    virtual Map Generate(int width, int height) = 0;
};

// Generates an island for worlds without a map file. Land and water take their shape in fifty
// steps. Each part of the map has its own kind of land.
class CellularAutomatonMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;

    // ---- The steps. They work on grids of states by row and column; 0 is dead.
    // All cells are dead, except that `func` sets those at least `margin` cells away from all
    // edges. The second form starts from a part of another grid.
    static Lands CreateInitialStates(int width, int height, int margin,
                                     const std::function<int()>& func);
    static Lands CreateInitialStates(const Lands& source, int sxi, int syi, int width, int height,
                                     int margin, const std::function<int(int)>& func);
    static void CopyStates(const Lands& source, Lands& dest, int sxi, int syi, int width,
                           int height);
    // Runs this many steps over a part of a grid; its edge does not change. Each cell already sees
    // the changes of the cells before it.
    static Lands Simulate(const Lands& initialStates, int sxi, int syi, int width, int height,
                          int alive, int immutable, int itelation);
    static int GetState(const Lands& states, int xi, int yi, int alive, int immutable);
    // A single cell among cells of another state takes their state.
    static void AdjustState(Lands& states, int xi, int yi, int alive, int dead);
    // For all neighbours (up to four)
    static bool CheckNeighborAll(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate);
    static bool CheckNeighborAny(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate);
    static void FillWaterWithGround(Lands& states, int xi, int yi, const MapChipData& facility);
};

// A round island of turf and rocks with a hill in one corner. For maps of more than 200 cells.
class RandomMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;
};

}  // namespace game
