#pragma once
#include <array>

#include "game/map/map.h"

namespace game {

// The kinds of land, with the numbers of the terrain table.
namespace Terrain {
enum : int {
    TYPE_WATER,
    TYPE_GROUND,
    TYPE_GRASS,
    TYPE_SAND,
    TYPE_ROCK,
    TYPE_VOLCANO,
    TYPE_SNOW,
    TYPE_SWAMP,
    TYPE_SNOW_SOIL,
    TYPE_DESERT_SOIL,
    TYPE_VOLCANO_SOIL,
    TYPE_ROCKY_SOIL,
    TYPE_SWAMP_SOIL,
    TYPE_GRASSLAND_SOIL,
    TYPE_END,
    CHIP = 1000,  // and above: the map chip with the number that remains
};
constexpr bool IsRegion(int type) { return type >= TYPE_GRASS && type <= TYPE_SWAMP; }
int SoilOf(int region);
}  // namespace Terrain

// The kind of land of each cell, by row and column.
using Lands = List<List<int>>;

// Chooses the chip of each cell. Water is deeper farther from land. Regions have one ground at
// their edge, another in the middle, and soil around them. Turf varies.
Map LayTerrain(Lands lands);

}  // namespace game
