#pragma once
#include <array>

#include "game/map/map.h"

namespace game {

// The kinds of land, as the terrain table numbers them.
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
    CHIP = 1000,  // and more: the map chip of the number above it
};
constexpr bool IsRegion(int type) { return type >= TYPE_GRASS && type <= TYPE_SWAMP; }
int SoilOf(int region);
}  // namespace Terrain

// Which kind of land each cell is, by row and column.
using Lands = List<List<int>>;

// Gives every cell its chip: water deepens away from the land, regions change from rim to heart and
// have soil around them, and the turf varies.
Map LayTerrain(Lands lands);

}  // namespace game
