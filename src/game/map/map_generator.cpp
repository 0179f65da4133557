#include "game/map/map_generator.h"

#include "base/cell_util.h"
#include "base/random.h"
#include "game/data/facility_data.h"
#include "game/data/map_chip_data.h"
#include "game/map/terrain.h"
#include "graphics/graph.h"

namespace game {
namespace {

constexpr int kDead = 0, kAlive = 1;
constexpr int kRates[] = {100, 90, 80, 80, 70, 10, 10, 10, 0};  // by dead neighbours

Lands Empty(int width, int height) {
    return Lands(size_t(height), List<int>(size_t(width), kDead));
}

// One step; what changes is already seen by the cells after it.
void Settle(Lands& states, int alive, int immutable) {
    for (size_t y = 1; y + 1 < states.size(); y++)
        for (size_t x = 1; x + 1 < states[y].size(); x++) {
            if (states[y][x] == immutable) continue;
            int dead = 0;
            for (const Location& side : Direction::OCTAGONAL_OFFSETS)
                dead += states[y + size_t(side.y)][x + size_t(side.x)] == kDead;
            states[y][x] = Random::Choose(kRates[dead], alive, kDead);
        }
}

// A cell that stands alone among others becomes one of them.
void Smooth(Lands& states, int alive) {
    for (size_t y = 1; y + 1 < states.size(); y++)
        for (size_t x = 1; x + 1 < states[y].size(); x++) {
            int around = 0;
            for (const Location& side : Direction::OFFSETS)
                around += states[y + size_t(side.y)][x + size_t(side.x)] == alive;
            if (states[y][x] == kDead && around == 4) states[y][x] = alive;
            if (states[y][x] == alive && around == 0) states[y][x] = kDead;
        }
}

constexpr int kRegions[8][8] = {{5, 5, 6, 6, 7, 7, 7, 7}, {5, 5, 6, 6, 7, 7, 7, 7},
                                {6, 6, 6, 6, 4, 4, 4, 4}, {6, 6, 6, 6, 4, 4, 4, 4},
                                {3, 3, 3, 3, 3, 3, 4, 4}, {3, 3, 3, 3, 3, 3, 2, 2},
                                {2, 2, 2, 2, 2, 2, 2, 2}, {2, 2, 2, 2, 2, 2, 2, 1}};

}  // namespace

Map CellularAutomatonMapGenerator::Generate(int width, int height) {
    constexpr int margin = 3, townFromCorner = 23;
    if (width < 2 * townFromCorner || height < 2 * townFromCorner)
        throw std::invalid_argument("the map is too small for a town");
    Lands lands = Empty(width, height);
    for (int y = margin; y < height - margin; y++)
        for (int x = margin; x < width - margin; x++)
            lands[y][x] = Random::Choose(56, kAlive, kDead);
    for (int step = 0; step < 50; step++) Settle(lands, kAlive, -1);
    Smooth(lands, kAlive);

    if (const MapChipData* hall =
            MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWN_HALL)) {
        const Rect town =
            RectUtil::GetRangeRect(width - townFromCorner, height - townFromCorner, hall->sizeWidth,
                                   hall->sizeHeight, hall->facilityData().validRange);
        for (int y = town.y; y < town.y + town.height; y++)
            for (int x = town.x; x < town.x + town.width; x++) lands[y][x] = kAlive;
    }

    // Each part keeps its border free, so that the lands do not run into each other.
    int partWidth = width / 8, partHeight = height / 8;
    for (int row = 0; row < 8; row++)
        for (int column = 0; column < 8; column++) {
            int region = kRegions[row][column];
            if (region == Terrain::TYPE_GROUND) continue;
            int x0 = column * partWidth, y0 = row * partHeight;
            constexpr int water = 1, land = 2;
            Lands part = Empty(partWidth, partHeight);
            for (int y = 1; y < partHeight - 1; y++)
                for (int x = 1; x < partWidth - 1; x++)
                    part[y][x] = lands[y0 + y][x0 + x] == Terrain::TYPE_WATER ? water : land;
            for (int step = 0; step < 10; step++) Settle(part, land, water);
            Smooth(part, land);
            for (int y = 0; y < partHeight; y++)
                for (int x = 0; x < partWidth; x++)
                    if (part[y][x] == land) lands[y0 + y][x0 + x] = region;
        }
    return LayTerrain(std::move(lands));
}

Map RandomMapGenerator::Generate(int width, int height) {
    constexpr int size = 200, sea = 2, hill = 66;
    if (width < size + 2 * sea || height < size + 2 * sea)
        throw std::invalid_argument("the map is too small for this island");
    using namespace Terrain;
    int left = (width - size) / 2, top = (height - size) / 2;
    auto forEach = [&](int cells, auto visit) {
        for (int y = 0; y < cells; y++)
            for (int x = 0; x < cells; x++) visit(x, y);
    };

    // The farther out, the more sand, then water.
    Lands lands = Empty(width, height);
    auto at = [&](int x, int y) -> int& { return lands[top + y][left + x]; };
    forEach(size, [&](int x, int y) {
        int ring = std::max(std::abs(x - size / 2), std::abs(y - size / 2));
        at(x, y) = Random::Hits(90) ? TYPE_GROUND : TYPE_ROCK;
        if (ring >= 60 && Random::Hits(Graph::Easing(0, 98, 100, ring, -100))) at(x, y) = TYPE_SAND;
        if (Random::Hits(Graph::Easing(0, 50, 50, ring - 50, -100))) at(x, y) = TYPE_WATER;
    });

    auto count = [&](int x, int y, int land) {
        return std::ranges::count_if(Direction::OFFSETS, [&](const Location& side) {
            return at(x + side.x, y + side.y) == land;
        });
    };
    forEach(size, [&](int x, int y) {
        if (count(x, y, TYPE_GROUND) > 2) at(x, y) = TYPE_GROUND;
    });
    forEach(size, [&](int x, int y) {
        if (at(x, y) == TYPE_GROUND && count(x, y, TYPE_WATER) == 4) at(x, y) = TYPE_WATER;
    });

    auto slope = [](int cell) { return FastMath::Sin(cell * 100 / hill * 90 / 100 + 270); };
    Lands heights = Empty(width, height);
    forEach(hill, [&](int x, int y) {
        int up = int(slope(x) * slope(y) * 32);
        heights[top + y][left + x] = up < 4 ? up : up < 16 ? 4 : std::min(up - 11, 7);
        at(x, y) = TYPE_GROUND;
    });
    Map map = LayTerrain(std::move(lands));
    map.heights = std::move(heights);
    return map;
}

}  // namespace game
