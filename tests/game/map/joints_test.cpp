// Connections between neighbouring map chips: fences, barriers and walls.
#include "game/data/wall_data.h"
#include "game/fixture/town.h"
#include "game/map/connections.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/fence_place_system.h"
#include "game/map/wall_place_system.h"

using namespace game;

// The cases address cells by their offset from Town::kCorner, which BuildingAt adds itself while
// calls on the map need it added by hand.
constexpr const char* kTown =
    "............\n"
    "............\n"
    "............\n"
    "............\n"
    "....H.......\n"
    "............";
using F = FencePlaceSystem;

TEST_CASE("a fence has a direction or is a post, and barriers can be turned") {
    Town town("...\n...\n...");
    Entity& ground = town.BuildingAt({1, 1});
    // Sides is a bit mask. A single bit among the lowest four gives its own number as the
    // direction, so 4 = 1 << 2 becomes 2. Two bits at once, as in 3, or a bit beyond the four
    // directions, as in 16, give the post.
    constexpr int kPost = 4;
    const struct {
        int sides, dir;
    } kFences[] = {{1, 0}, {2, 1}, {4, 2}, {8, 3}, {3, kPost}, {16, kPost}};
    for (auto [sides, dir] : kFences) {
        CAPTURE(sides);
        Entity* fence = F::PlaceFences(ground, sides, 0, false);
        REQUIRE(fence);
        CHECK(fence->direction().dir == dir);
        // The fence is a child of the cell, so it has to go before the next round places another
        // one on the same ground.
        MapSystem::DestroyChildren(town.world, Town::kCorner.x + 1, Town::kCorner.y + 1);
    }
    // An empty mask places nothing. The loop has also removed its last fence, so there is no
    // barrier whose frame could change yet, and both calls must return null.
    CHECK_FALSE(F::PlaceFences(ground, 0, 0, false));
    CHECK_FALSE(F::ChangeBarrierFrame(ground, 1));

    Entity& barrier = F::PlaceBarrier(ground, 5, 0);
    CHECK(barrier.seb().frame == 5);
    CHECK(F::ChangeBarrierFrame(ground, 9) == &barrier);
    CHECK(barrier.seb().frame == 9);
    // The call gets the ground, but the new direction shows in the layer of the barrier that
    // stands on it.
    F::ChangeFenceDir(ground, 2);
    CHECK(barrier.seb().layer() == 2);
    Entity& other = F::PlaceBarrier(ground, 0, 0);
    // The order of the list matters: the second barrier gets a frame one lower than the first.
    F::AddModifyAnimations({&barrier, &other});
    CHECK(other.modifyAnimation().frame == barrier.modifyAnimation().frame - 1);
    // There is nothing to check afterwards; the call just has to accept null.
    F::AddModifyAnimation(nullptr);
}

TEST_CASE("a palisade reaches out only to neighbours that still stand") {
    Town town("....H.......");
    auto [x, y] = Town::kCorner;
    const MapChipData& palisade = *MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_BARRIER);
    std::vector<Location> row{{x, y + 3}, {x + 1, y + 3}, {x + 2, y + 3}};
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world, {.xi = x, .yi = y + 3, .chip = &palisade, .range = row, .constructEnd = true}));
    // The frame of a palisade piece is a mask of the sides on which it is joined to a neighbour,
    // so the picture alone tells what it reaches for.
    auto reach = [&](int i) { return town.BuildingAt({i, 3}).cell().children.at(0)->seb().frame; };
    constexpr int kRight = 1 << Direction::RIGHT, kLeft = 1 << Direction::LEFT;
    CHECK(reach(0) == kRight);
    CHECK(reach(1) == (kLeft | kRight));
    // Taking away the right end must clear just the right bit of the middle piece. The left end
    // still has its neighbour and keeps its frame.
    DestructSystem::DestructChip(town.world, {.xi = x + 2, .yi = y + 3});
    CHECK(reach(0) == kRight);
    CHECK(reach(1) == kLeft);
}

TEST_CASE("a gate has one leaf, even if a post beside it is still missing") {
    Town town("....H.......");
    auto [x, y] = Town::kCorner;
    const MapChipData* post = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_BARRIER);
    const MapChipData* gate =
        MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_BARRIER_ENTRANCE);
    // The post to the right is laid before the gate, and nothing is laid to the left, so the gate
    // has to cope with one side open.
    for (auto [xi, chip] : {std::pair(x + 2, post), {x + 1, gate}})
        ChipPlaceSystem::PlaceChip(
            town.world, {.xi = xi, .yi = y + 3, .chip = chip, .constructEnd = true, .force = true});
    // The leaf may be on whichever side the gate chooses. Counting over all directions catches
    // both a missing leaf and a second one.
    int leaves = 0;
    for (int dir : Direction::DIRECTIONS)
        leaves += WallPlaceSystem::GetWall(town.BuildingAt({1, 3}), dir) != nullptr;
    CHECK(leaves == 1);
}

TEST_CASE("walls on some sides of a cell, and neighbours of the same type") {
    Town town(kTown);
    Entity& ground = town.BuildingAt({1, 1});
    const WallData& wall = *Data::wallData.First([](const WallData& w) { return w.img != -1; });
    // The mask is 2 | 4 = 6, so directions 1 and 2 must report a wall and the others must not.
    WallPlaceSystem::PlaceWalls(ground, 1 << 1 | 1 << 2, wall);
    for (int dir : Direction::DIRECTIONS)
        CHECK(WallPlaceSystem::CheckChildHasWall(ground, dir) == (dir == 1 || dir == 2));

    // One path with another path below it and another one to its right.
    MapComponent& map = town.world.map();
    auto [x, y] = Town::kCorner;
    for (Location at : {Location{0, 2}, {1, 2}, {0, 3}})
        MapSystem::ChangeMapChip(map, x + at.x, y + at.y, ChipCalled("土の道").id, true);
    // The result is a mask with one bit for each side that has the same type. No path was laid
    // above the corner piece, so the UP bit must stay clear.
    int sides = getConnectDir(town.world, x, y + 2);
    CHECK(bitCheck(sides, Direction::RIGHT));
    CHECK(bitCheck(sides, Direction::DOWN));
    CHECK_FALSE(bitCheck(sides, Direction::UP));
}

TEST_CASE("only the first cell of a building site stores the work") {
    Town town(kTown);
    REQUIRE(ChipPlaceSystem::PlaceChip(town.world, {.xi = Town::kCorner.x,
                                                    .yi = Town::kCorner.y,
                                                    .chip = &ChipCalled("研究所"),
                                                    .constructStart = true}));
    int first = 0, all = 0;
    // Each cell of the site has its own Construction component. The building covers four cells,
    // and exactly one of them may count as the parent.
    for (const Entity& site : town.world.GetSubSet(ComponentType::Construction))
        all++, first += ConstructionSystem::IsConstructionParent(site);
    CHECK(all == 4);
    CHECK(first == 1);
    // A cell without any construction must be answered with false as well.
    CHECK_FALSE(ConstructionSystem::IsConstructionParent(town.BuildingAt({5, 0})));
}
