#pragma once
#include "game/map/map.h"

namespace game {

struct IMapGenerator {
    virtual ~IMapGenerator() = default;
    virtual Map Generate(int width, int height) = 0;
};

// An island that has grown by itself, for worlds without a painted one: land and water settle down
// in fifty steps, and each part of the map has its own kind of land.
class CellularAutomatonMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;
};

// A round island of turf and rocks with a hill in its corner, for maps of more than 200 cells.
class RandomMapGenerator final : public IMapGenerator {
  public:
    Map Generate(int width, int height) override;
};

}  // namespace game
