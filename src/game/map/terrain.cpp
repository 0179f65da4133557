/*
 * Turns a grid of land kinds into the chips that the map shows. LayTerrain sorts the rows of the
 * terrain table by type, measures how deep each cell lies inside its own kind, puts soil on the
 * plain ground around regions and then picks a row for each cell that does not name its chip
 * itself. Water and regions pick by depth, other land by a number drawn from the position alone,
 * so the same grid gives the same map again.
 */
#include "game/map/terrain.h"

#include <algorithm>

#include "base/coordinate.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/data/terrain_data.h"

namespace game {
namespace {

// With a limit of 4 the depths run from 0 to 4, enough for the five rows that a region needs.
constexpr int kFarthest = 4;

// The distance of each cell to the nearest cell of another kind, up to kFarthest; 0 if that is a
// neighbour. Cells beyond the edge of the map count as the same kind.
List<List<int>> Depths(const Lands& lands, auto isAlike) {
    int height = int(lands.size()), width = int(lands[0].size());
    List<List<int>> depths(lands.size(), List<int>(lands[0].size(), kFarthest));
    // Each pass goes one cell farther in: pass 0 marks the rim, pass 1 the cells beside it. A pass
    // looks only for values of the pass before, so the order of the cells does not matter, and min
    // keeps a smaller depth found earlier. A long channel five cells wide gets 0 1 2 1 0.
    for (int depth = 0; depth < kFarthest; depth++)
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                for (const Location& side : Direction::OFFSETS) {
                    int sx = x + side.x, sy = y + side.y;
                    if (sx < 0 || sy < 0 || sx >= width || sy >= height) continue;
                    bool isAtRim = !isAlike(lands[y][x], lands[sy][sx]);
                    if (depth == 0 ? isAtRim : depths[sy][sx] == depth - 1)
                        depths[y][x] = std::min(depths[y][x], depth);
                }
    return depths;
}

using Chips = std::array<List<Map::Cell>, Terrain::TYPE_END>;

Chips ChipsOfTable() {
    Chips chips;
    // Rows keep the order of the table, and for water and regions this order is the depth: the
    // first row is the rim.
    for (const TerrainData& terrain : Data::terrainData)
        if (terrain.category == TerrainData::CATEGORY_TERRAIN && terrain.type >= 0 &&
            terrain.type < Terrain::TYPE_END)
            chips[terrain.type].push_back({terrain.type, terrain.img, terrain.seb,
                                           !terrain.Check(TerrainData::FLAG_ANIMATION),
                                           terrain.dataId});
    // LayTerrain relies on these counts: with an empty list, size() - 1 would wrap around to a
    // huge number, and Turf would choose from nothing.
    for (int type = 0; type < Terrain::TYPE_END; type++) {
        size_t needed = type == Terrain::TYPE_WATER ? 4 : Terrain::IsRegion(type) ? 5 : 1;
        if (chips[type].size() < needed)
            throw std::runtime_error(
                fmt::format("the terrain table has {} rows of type {} and {} "
                            "are needed",
                            chips[type].size(), type, needed));
    }
    return chips;
}

// A number that looks random but is always the same for the same cell.
size_t Scatter(int x, int y) {
    // The mixing needs unsigned numbers, which wrap on overflow. With signed ones an overflow
    // would be undefined.
    uint32_t hash = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
    return hash ^ hash >> 13;
}

// Plain ground has several kinds, from bare to lush. Similar kinds lie together in patches of some
// cells. Otherwise a large meadow would look the same everywhere.
size_t Turf(int x, int y, size_t kinds) {
    // Every fifth column and row has a random value, and the cells in between blend the four
    // around them. At x = 7 the column is 1 and right is 2, so the left value weighs 3 and the
    // right one 2. The weights of both directions multiply to 25, hence the division.
    constexpr int kDrift = 5, kOne = 1024;
    auto lush = [](int column, int row) { return int(Scatter(column, row) % kOne); };
    int column = x / kDrift, row = y / kDrift, right = x % kDrift, down = y % kDrift;
    int above = lush(column, row) * (kDrift - right) + lush(column + 1, row) * right;
    int below = lush(column, row + 1) * (kDrift - right) + lush(column + 1, row + 1) * right;
    int drift = (above * (kDrift - down) + below * down) / (kDrift * kDrift);
    int height = (3 * drift + lush(x, y)) / 4;
    constexpr int kMiddle = kOne / 2;  // most values are near the middle, so spread them
    // With three kinds, 640 becomes 512 + 224 = 736 and gives kind 2, where 640 itself would give
    // 1. The upper clamp keeps the result below the number of kinds.
    height = std::clamp(kMiddle + (height - kMiddle) * 7 / 4, 0, kOne - 1);
    return size_t(height) * kinds / kOne;
}

}  // namespace

int Terrain::SoilOf(int region) {
    switch (region) {
        case TYPE_SAND:
            return TYPE_DESERT_SOIL;
        case TYPE_ROCK:
            return TYPE_ROCKY_SOIL;
        case TYPE_VOLCANO:
            return TYPE_VOLCANO_SOIL;
        case TYPE_SNOW:
            return TYPE_SNOW_SOIL;
        case TYPE_SWAMP:
            return TYPE_SWAMP_SOIL;
    }
    return TYPE_GRASSLAND_SOIL;
}

Map LayTerrain(Lands lands) {
    Chips chips = ChipsOfTable();
    // The grid needs at least one row, as the first one gives the width for the rest.
    int height = int(lands.size()), width = int(lands[0].size());
    // Soil beside its own region is no rim for that region. Water needs the exception because
    // SoilOf gives grassland soil for it too, and a shore of that soil would then not count.
    auto isAlike = [](int a, int b) {
        return a == b || (a != Terrain::TYPE_WATER && Terrain::SoilOf(a) == b);
    };
    List<List<int>> depths = Depths(lands, isAlike);
    Lands plan = lands;
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            // Soil forms a ring one cell wide on plain ground. If several regions touch a cell,
            // the last one in the order of OFFSETS decides. The depths were measured before, so
            // new soil does not change them.
            if (plan[y][x] != Terrain::TYPE_GROUND) continue;
            for (const Location& side : Direction::OFFSETS) {
                int sx = x + side.x, sy = y + side.y;
                if (sx < 0 || sy < 0 || sx >= width || sy >= height) continue;
                int region = plan[sy][sx];
                if (Terrain::IsRegion(region)) lands[y][x] = Terrain::SoilOf(region);
            }
        }

    Map map;
    map.heights.assign(size_t(height), List<int>(size_t(width)));
    map.chips.assign(size_t(height), List<Map::Cell>(size_t(width)));
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            int land = lands[y][x];
            Map::Cell& cell = map.chips[y][x];
            // A land of 1037 names map chip 37 directly and needs neither depth nor turf.
            if (land >= Terrain::CHIP) {
                const MapChipData& data = Data::mapChipData.Get(land - Terrain::CHIP);
                cell = {Terrain::TYPE_GROUND, data.img, data.seb, 1, data.id};
                continue;
            }
            const auto& choice = chips[land];
            size_t which = 0;
            // Water with four rows uses its last one for depths 3 and 4.
            if (land == Terrain::TYPE_WATER || Terrain::IsRegion(land))
                which = std::min(size_t(depths[y][x]), choice.size() - 1);
            else
                which = Turf(x, y, choice.size());
            cell = choice[which];
        }
    return map;
}

}  // namespace game
