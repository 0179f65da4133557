/*
 * Tests the making of islands without running a game. Two generators build whole maps, the steps
 * of the cellular automaton work on grids small enough to check by hand, and an index of
 * rectangles is searched after its objects have moved. The automaton's steps are static functions
 * on plain grids, so each check stands alone. The index asks a box for its rectangle through
 * GetBspRect and is told of a move by Update.
 */
#include <doctest/doctest.h>

#include "base/random.h"
#include "game/fixture/realm.h"
#include "game/map/bsp_map.h"
#include "game/map/map_generator.h"
#include "game/map/terrain.h"

using namespace game;

TEST_CASE("islands are generated with sea around them") {
    Realm realm;  // for the terrain table
    struct {
        std::unique_ptr<IMapGenerator> generator;
        int size, tooSmall;
    } cases[] = {{std::make_unique<CellularAutomatonMapGenerator>(), 160, 45},
                 {std::make_unique<RandomMapGenerator>(), 220, 160}};
    for (const auto& c : cases) {
        CAPTURE(c.size);
        Map map = c.generator->Generate(c.size, c.size);
        int land = 0;
        for (int y = 0; y < c.size; y++)
            for (int x = 0; x < c.size; x++) {
                bool isLand = map.chips[y][x].terrain != Terrain::TYPE_WATER;
                land += isLand;
                if (std::min(x, y) == 0 || std::max(x, y) == c.size - 1) CHECK(!isLand);
            }
        // A map of 160 by 160 needs more than 12800 cells of land, although its outer ring is
        // water.
        CHECK(land > c.size * c.size / 2);
        CHECK_THROWS(c.generator->Generate(c.tooSmall, c.tooSmall));
    }
}

TEST_CASE("the cellular automaton changes cells step by step") {
    using G = CellularAutomatonMapGenerator;
    int next = 1;
    // The border of 1 stays 0 without calling the function, and the 3 by 2 inner cells take 1 to 6
    // row by row.
    Lands states = G::CreateInitialStates(5, 4, 1, [&] { return next++; });
    CHECK(states == Lands{{0, 0, 0, 0, 0}, {0, 1, 2, 3, 0}, {0, 4, 5, 6, 0}, {0, 0, 0, 0, 0}});
    CHECK(G::CreateInitialStates(states, 1, 1, 3, 2, 0, [](int state) { return state * 10; }) ==
          Lands{{10, 20, 30}, {40, 50, 60}});
    Lands part(2, List<int>(2));
    G::CopyStates(states, part, 2, 1, 2, 2);
    CHECK(part == Lands{{2, 3}, {5, 6}});

    // A cell without dead neighbours becomes alive, and a cell with dead neighbours only dies.
    CHECK(G::GetState({{1, 1, 1}, {1, 0, 1}, {1, 1, 1}}, 1, 1, 1, -1) == 1);
    CHECK(G::GetState({{0, 0, 0}, {0, 1, 0}, {0, 0, 0}}, 1, 1, 1, -1) == 0);
    // The last argument is a state that stays as it is: 7 outlives eight dead neighbours, while 1
    // dies above.
    CHECK(G::GetState({{0, 0, 0}, {0, 7, 0}, {0, 0, 0}}, 1, 1, 1, 7) == 7);
    CHECK(G::Simulate({{0, 0, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 0}}, 1, 0, 3, 3, 1, -1, 3) ==
          Lands{{0, 0, 0}, {0, 0, 0}, {0, 0, 0}});

    const struct {
        Lands before;
        int x, y, after;
    } kAlone[] = {{{{1, 1, 1}, {1, 0, 1}, {1, 1, 1}}, 1, 1, 1},
                  {{{0, 0, 0}, {0, 1, 0}, {0, 0, 0}}, 1, 1, 0},
                  {{{1, 0, 1}, {1, 1, 1}, {1, 1, 1}}, 1, 1, 1},
                  {{{0, 1}, {1, 0}}, 0, 0, 1}};  // cells outside the map do not count
    // The binding copies the grid, so AdjustState can change it in place.
    for (auto [lands, x, y, after] : kAlone) {
        G::AdjustState(lands, x, y, 1, 0);
        CHECK(lands[y][x] == after);
    }
    auto isTwo = [](int state) { return state == 2; };
    CHECK(G::CheckNeighborAny(states, 1, 1, isTwo));
    CHECK_FALSE(G::CheckNeighborAll(states, 1, 1, isTwo));
    CHECK_FALSE(G::CheckNeighborAny(states, 0, 0, isTwo));
}

TEST_CASE("objects are found by their current place after they have moved") {
    struct Box : IBspObject {
        RectF rect;
        bool GetBspRect(RectF& out) const override { return out = rect, rect.width > 0; }
    };
    Random::Seed(3);
    auto place = [] {
        return RectF{float(Random::Rand(-90, 90)), float(Random::Rand(-90, 90)),
                     float(Random::Rand(1, 40)), float(Random::Rand(1, 40))};
    };
    std::vector<Box> boxes(60);
    BspMap<Box> map(16, 24);
    map.Add(boxes[0]);
    // A box without width reports false and is not counted.
    CHECK(map.Count() == 0);
    for (int step = 0; step < 2000; step++) {
        Box& box = Random::Pick(boxes);
        box.rect = place();
        // The box has already moved when Remove or Update is called, so its current rectangle does
        // not tell the index where the old entry is.
        Random::Hits(20) ? map.Remove(box) : map.Update(box);
    }
    RectF asked = {-20, 5, 60, 30};
    List<Box*> found = map.GetRange(asked);
    for (int i = 0; i < map.Count(); i++) {
        const RectF& r = map[i].rect;
        bool touches = r.x < asked.Right() && asked.x < r.Right() && r.y < asked.Bottom() &&
                       asked.y < r.Bottom();
        if (touches) CHECK(std::ranges::count(found, &map[i]) == 1);
        // The index may also return near misses, so boxes up to 16 beyond the asked area are not
        // judged. The area spans -20 to 40 in x; a far box starts beyond 56 or ends before -36.
        bool isFar = r.x > asked.Right() + 16 || r.Right() < asked.x - 16;
        if (isFar) CHECK(std::ranges::count(found, &map[i]) == 0);
    }
}
