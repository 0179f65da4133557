#include <doctest/doctest.h>

#include "base/random.h"
#include "game/fixture/realm.h"
#include "game/map/bsp_map.h"
#include "game/map/map_generator.h"
#include "game/map/terrain.h"

using namespace game;

TEST_CASE("islands grow by themselves, with the sea around them") {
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
        CHECK(land > c.size * c.size / 2);
        CHECK_THROWS(c.generator->Generate(c.tooSmall, c.tooSmall));
    }
}

TEST_CASE("objects are found by their place wherever they have moved") {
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
    CHECK(map.Count() == 0);
    for (int step = 0; step < 2000; step++) {
        Box& box = Random::Pick(boxes);
        box.rect = place();
        Random::Hits(20) ? map.Remove(box) : map.Update(box);
    }
    RectF asked = {-20, 5, 60, 30};
    List<Box*> found = map.GetRange(asked);
    for (int i = 0; i < map.Count(); i++) {
        const RectF& r = map[i].rect;
        bool touches = r.x < asked.Right() && asked.x < r.Right() && r.y < asked.Bottom() &&
                       asked.y < r.Bottom();
        if (touches) CHECK(std::ranges::count(found, &map[i]) == 1);
        bool isFar = r.x > asked.Right() + 16 || r.Right() < asked.x - 16;
        if (isFar) CHECK(std::ranges::count(found, &map[i]) == 0);
    }
}
