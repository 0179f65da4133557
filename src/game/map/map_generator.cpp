/*
 * Builds the terrain grids of new islands and hands them to LayTerrain. One generator starts from
 * random cells, lets a cellular automaton smooth them into land and sea, clears water around the
 * town and then runs the automaton again inside rectangular parts to give them their own land. The
 * other draws chances by distance from the centre, cleans up stray cells in two passes and puts a
 * hill into one corner. The passes change grids in place, so the order in which cells are visited
 * shapes the result.
 */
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
// Chance in percent that a cell becomes alive. The drop from 70 at four dead neighbours to 10 at
// five pulls cells towards the majority around them, which smooths coasts and wears away specks.
constexpr int kRates[] = {100, 90, 80, 80, 70, 10, 10, 10, 0};  // index: number of dead neighbours

Lands Empty(int width, int height) {
    return Lands(size_t(height), List<int>(size_t(width), kDead));
}

void Adjust(Lands& states, int alive) {
    for (size_t x = 0; x < states[0].size(); x++)
        for (size_t y = 0; y < states.size(); y++)
            CellularAutomatonMapGenerator::AdjustState(states, int(x), int(y), alive, kDead);
}

constexpr int kRegions[8][8] = {{5, 5, 6, 6, 7, 7, 7, 7}, {5, 5, 6, 6, 7, 7, 7, 7},
                                {6, 6, 6, 6, 4, 4, 4, 4}, {6, 6, 6, 6, 4, 4, 4, 4},
                                {3, 3, 3, 3, 3, 3, 4, 4}, {3, 3, 3, 3, 3, 3, 2, 2},
                                {2, 2, 2, 2, 2, 2, 2, 2}, {2, 2, 2, 2, 2, 2, 2, 1}};

}  // namespace

using Generator = CellularAutomatonMapGenerator;

Lands Generator::CreateInitialStates(int width, int height, int margin,
                                     const std::function<int()>& func) {
    return CreateInitialStates(Empty(width, height), 0, 0, width, height, margin,
                               [&](int) { return func(); });
}

Lands Generator::CreateInitialStates(const Lands& source, int sxi, int syi, int width, int height,
                                     int margin, const std::function<int(int)>& func) {
    Lands states = Empty(width, height);
    // A margin of half the size or more leaves the whole grid dead. Otherwise the part that is
    // read must lie within the source, as there is no range check.
    for (int y = margin; y < height - margin; y++)
        for (int x = margin; x < width - margin; x++) states[y][x] = func(source[syi + y][sxi + x]);
    return states;
}

void Generator::CopyStates(const Lands& source, Lands& dest, int sxi, int syi, int width,
                           int height) {
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) dest[y][x] = source[syi + y][sxi + x];
}

Lands Generator::Simulate(const Lands& initialStates, int sxi, int syi, int width, int height,
                          int alive, int immutable, int itelation) {
    Lands states = Empty(width, height);
    CopyStates(initialStates, states, sxi, syi, width, height);
    // The outer ring is left out because GetState reads eight neighbours without a range check.
    for (int step = 0; step < itelation; step++)
        for (int y = 1; y < height - 1; y++)
            for (int x = 1; x < width - 1; x++)
                states[y][x] = GetState(states, x, y, alive, immutable);
    return states;
}

int Generator::GetState(const Lands& states, int xi, int yi, int alive, int immutable) {
    // Cells with this value stay fixed. They do not count as dead either, so in the second run of
    // Generate land holds well beside water.
    if (states[yi][xi] == immutable) return immutable;
    int dead = 0;
    for (const Location& side : Direction::OCTAGONAL_OFFSETS)
        dead += states[yi + side.y][xi + side.x] == kDead;
    return Random::Choose(kRates[dead], alive, kDead);
}

void Generator::AdjustState(Lands& states, int xi, int yi, int alive, int dead) {
    auto is = [](int wanted) { return [wanted](int state) { return state == wanted; }; };
    int& state = states[yi][xi];
    // A neighbour of a third state, such as fixed water, fails both tests, so the cell stays as it
    // is. At the edge only the neighbours inside the grid count.
    if (state == dead && CheckNeighborAll(states, xi, yi, is(alive)))
        state = alive;
    else if (state == alive && CheckNeighborAll(states, xi, yi, is(dead)))
        state = dead;
}

bool Generator::CheckNeighborAll(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate) {
    return !CheckNeighborAny(states, xi, yi, std::not_fn(predicate));
}

bool Generator::CheckNeighborAny(const Lands& states, int xi, int yi,
                                 const std::function<bool(int)>& predicate) {
    return std::ranges::any_of(Direction::OFFSETS, [&](const Location& side) {
        int x = xi + side.x, y = yi + side.y;
        return y >= 0 && y < int(states.size()) && x >= 0 && x < int(states[y].size()) &&
               predicate(states[y][x]);
    });
}

void Generator::FillWaterWithGround(Lands& states, int xi, int yi, const MapChipData& facility) {
    Rect land = RectUtil::GetRangeRect(xi, yi, facility.sizeWidth, facility.sizeHeight,
                                       facility.facilityData().validRange);
    for (int y = land.y; y < land.y + land.height; y++)
        for (int x = land.x; x < land.x + land.width; x++)
            if (states[y][x] == Terrain::TYPE_WATER) states[y][x] = Terrain::TYPE_GROUND;
}

Map Generator::Generate(int width, int height) {
    constexpr int townFromCorner = 23;
    if (width < 2 * townFromCorner || height < 2 * townFromCorner)
        throw std::invalid_argument("the map is too small for a town");
    Lands lands =
        CreateInitialStates(width, height, 3, [] { return Random::Choose(56, kAlive, kDead); });
    // No cell has the value -1, so nothing is fixed in this run.
    lands = Simulate(lands, 0, 0, width, height, kAlive, -1, 50);
    Adjust(lands, kAlive);
    // Comes before the parts, because they take over water from this grid as fixed cells.
    if (const MapChipData* hall = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_TOWN_HALL))
        FillWaterWithGround(lands, width - townFromCorner, height - townFromCorner, *hall);

    // The border of each part stays free, so that the different kinds of land do not touch. Only a
    // map of full size has room for all of them.
    bool isWhole = width == 160;
    // For width 160 a part is 20 cells wide. With 102 it is 25, and the last two columns belong to
    // no part and keep what they have.
    int parts = isWhole ? 8 : 4, partWidth = width / parts, partHeight = height / parts;
    for (int row = 0; row < parts; row++)
        for (int column = 0; column < parts; column++) {
            int region = Terrain::TYPE_GRASS;
            if (isWhole) region = kRegions[row][column];
            if (row == parts - 1 && column == parts - 1) region = Terrain::TYPE_GROUND;
            if (region == Terrain::TYPE_GROUND) continue;
            int x0 = column * partWidth, y0 = row * partHeight;
            // States of this part only, not terrain types. 0 remains for its dead cells, and where
            // a cell ends as water or dead, lands keeps what it had.
            constexpr int water = 1, land = 2;
            Lands part = CreateInitialStates(
                lands, x0, y0, partWidth, partHeight, 1,
                [](int state) { return state == Terrain::TYPE_WATER ? water : land; });
            part = Simulate(part, 0, 0, partWidth, partHeight, land, water, 10);
            Adjust(part, land);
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
    // The margin of at least two cells lets the passes below look at neighbours of the outermost
    // island cells without leaving the grid.
    int left = (width - size) / 2, top = (height - size) / 2;
    auto forEach = [&](int cells, auto visit) {
        for (int y = 0; y < cells; y++)
            for (int x = 0; x < cells; x++) visit(x, y);
    };

    // Sand, and then water, towards the edge.
    Lands lands = Empty(width, height);
    auto at = [&](int x, int y) -> int& { return lands[top + y][left + x]; };
    forEach(size, [&](int x, int y) {
        // Square rings around the middle, from 0 to 100. Sand can start at 60. Water is drawn last
        // and may replace sand, ground or rock.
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
    // Three ground neighbours turn any cell into ground, which closes holes. Only then does the
    // next pass sink ground that has water on all four sides.
    forEach(size, [&](int x, int y) {
        if (count(x, y, TYPE_GROUND) > 2) at(x, y) = TYPE_GROUND;
    });
    forEach(size, [&](int x, int y) {
        if (at(x, y) == TYPE_GROUND && count(x, y, TYPE_WATER) == 4) at(x, y) = TYPE_WATER;
    });

    // The angle runs from 270 at cell 0 to 358 at cell 65: 65 * 100 / 66 = 98 and 98 * 90 / 100 =
    // 88, in whole numbers. Both slopes are negative there, so their product is positive and
    // largest in the corner.
    auto slope = [](int cell) { return FastMath::Sin(cell * 100 / hill * 90 / 100 + 270); };
    Lands heights = Empty(width, height);
    forEach(hill, [&](int x, int y) {
        int up = int(slope(x) * slope(y) * 32);
        // Cuts the slope into terraces: up to 3 stays, 4 to 15 becomes a wide step of 4, 16 gives
        // 5, 17 gives 6, and 18 to 32 give 7.
        heights[top + y][left + x] = up < 4 ? up : up < 16 ? 4 : std::min(up - 11, 7);
        at(x, y) = TYPE_GROUND;
    });
    Map map = LayTerrain(std::move(lands));
    map.heights = std::move(heights);
    return map;
}

}  // namespace game
