// The place of a walking person: the cell, the height, and the drawing order.
#include <doctest/doctest.h>

#include "blind_gpu.h"
#include "game/ai/plan.h"
#include "game/common/resource_sets.h"
#include "game/data/param.h"
#include "game/fixture/town.h"
#include "game/map/chip_factories.h"
#include "game/view/animation_set.h"
#include "game/view/cell_culling_system.h"
#include "game/view/render_system.h"
#include "graphics/renderer.h"

using namespace game;

TEST_CASE("a person who walks over a hill is on each cell once and has the height of the hill") {
    Town town(R"(........
........
..==....
..==....
........
........
........
........)");
    // The hill is the block of cells marked with = in columns 2 and 3 of rows 2 and 3. The person
    // walks along row 2 and so crosses it.
    const auto& culling = town.world.system<CellCullingSystem>();
    Entity& e = town.Settle({0, 2});
    float flat = e.position().y;
    int step = town.world.map().stepX;
    Spot end(Location{Town::kCorner.x + 7, Town::kCorner.y + 2});
    // Scripts that are already there are removed first, so that the walk to column 7 is not mixed
    // with them.
    e.ai().scripts.clear();
    Plan(e).Straight(int(end.x), int(end.z)).Wait(1000);
    std::string way;
    // The limit of 400 ends the loop if the person gets stuck; the check of the way then fails.
    for (int i = 0; i < 400 && Town::PlaceOf(e).x < 7; i++) {
        Location before = Town::PlaceOf(e);
        town.Run(1);
        Location now = Town::PlaceOf(e);
        // Adding half a step rounds to the nearest cell: at 4.75 steps the sum is 5.25, so the
        // person already counts as in cell 5.
        CHECK(now.x == (int(e.position().x) + step / 2) / step - Town::kCorner.x);
        auto lists = [&](Location place) {
            return std::ranges::count(
                culling.GetCellEntities(Town::kCorner.x + place.x, Town::kCorner.y + place.y), &e);
        };
        CHECK(lists(now) == 1);
        if (before.x == now.x) continue;
        CHECK(lists(before) == 0);
        // The height is read one run after the change of cell, not in the same one.
        town.Run(1);
        way += fmt::format("{}{} ", now.x, e.position().y > flat ? "up" : "");
    }
    CHECK(way == "1 2up 3up 4 5 6 7 ");
}

TEST_CASE("two places far out at sea, on both sides of the island, are not taken for one") {
    Town town("..\n..");
    const auto& culling = town.world.system<CellCullingSystem>();
    const int across = 2 * town.world.map().width;
    // With a key of x + y * across, both places would get 2 * across - 5, so such a key would find
    // this chip at (-5, 2) too.
    town.world.CreateMapChip({.at = {across - 5, 1}});
    CHECK(culling.GetCellEntities(across - 5, 1).size() == 1);
    CHECK(culling.GetCellEntities(-5, 2).empty());
}

TEST_CASE("a person behind a tree is drawn before the tree") {
    Town town("........\n........\n........\n........\n........");
    BlindGpu gpu;
    Renderer::Init(gpu);
    for (int set : {AppData::RSRES_CHARA, AppData::RSRES_NATURE}) AppData::LoadResource(set);
    auto depthOf = [&](Entity& e) {
        town.world.system<RenderSystem>().InsertZSortObject(e);
        return e.depth().depth;
    };
    Location middle{Town::kCorner.x + 2, Town::kCorner.y + 2};
    int tree = depthOf(town.world.CreateNature({.at = middle, .res = AppData::RSRES_NATURE}));
    // The tree stands at (2, 2). A smaller x + y is further behind; on the same diagonal the row
    // decides, so (3, 1) is behind and (1, 3) in front.
    for (Location behind : {Location{1, 2}, {2, 1}, {3, 1}})
        CHECK(depthOf(town.Settle(behind)) < tree);
    for (Location before : {Location{3, 2}, {2, 3}, {1, 3}})
        CHECK(depthOf(town.Settle(before)) > tree);
    // The resources are released while the renderer still exists.
    AppData::ReleaseResources();
    Renderer::Shutdown();
}

TEST_CASE("an exhausted resident looks normal again after a rest") {
    Town town("....\n....\n....");
    Entity& e = town.Settle({0, 0});
    auto eyes = [&](int health) {
        Param::SetValue(&e, Param::HP, Param::GetMaxValue(&e, Param::HP) * health / 100, true);
        // The eyes are read only after the animation was set again with the new health.
        AnimationSet::ChangeAnimation(e, AnimationSet::BEHAVIOR_EQUIP_WAIT, false);
        return e.human().imgIds[HumanComponent::IMG_EYE];
    };
    int fresh = eyes(100);
    CHECK(eyes(10) != fresh);
    CHECK(eyes(100) == fresh);
}
