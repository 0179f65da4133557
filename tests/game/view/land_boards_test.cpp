/*
 * Puts plots and shops around a town hall and compares the rectangles of their signs and names
 * with each other, with the buttons above the hall and with the panel at the top. View builds the
 * world for this, and each test then places the camera itself, because the areas depend on where
 * the player looks. The last test sends touches instead and asks which plot is selected.
 */
#include "game/view/land_boards.h"

#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/progress/event_scripts.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/facility_boards.h"
#include "game/view/projection.h"

using namespace game;

namespace {

// The stage is the first member, so the game exists before world refers to it and is taken down
// last. The constructor clears the world and starts the game view anew, which leaves the hall as
// the one building that the tests place around.
struct View {
    Stage stage;
    World& world = Worlds::Instance().Main;

    View() {
        GameForm& view = *AppData::Get().frmGame_;
        world.Destroy();
        view.Init();
        view.SetScale(100);
        ChipPlaceSystem::PlaceChip(world, {.xi = 140, .yi = 140, .chip = &ChipCalled("Town hall")});
    }
    const Entity& hall() const { return Deref(MapSystem::GetMapChip(world, 140, 140, true)); }
};

}  // namespace

TEST_CASE("the signs of a plot never hide the buttons above the hall, or lie under the panel") {
    View view;
    World& world = view.world;
    const Entity& hall = view.hall();
    Pos place = AppData::ToScreenPos(&hall, false);
    // 120 is half of the 240 wide screen, so the hall stands in the middle of it.
    Deref(world.camera()).position().Set(float(place.x - 120), float(place.y - 170), 0);
    auto& places = world.system<LandPlaceSystem>();
    auto& lands = world.system<LandSystem>();
    const MapChipData& small = ChipCalled("Small plot");
    AppData::SetStartFlag(AppData::ResidentAdd, true);
    // The flag above makes the hall offer its invite button. Without the button there would be
    // nothing to hide, and the test would prove nothing.
    REQUIRE(world.system<TownSystem>().GetHallButtons(*hall.facility().belongTown).invite);
    Pos roof = RoofOf(hall);
    // The roof point is the middle of the lower edge: a roof at 120, 150 gives an area from 100 to
    // 140 and from 112 to 150.
    Rect buttons{roof.x - 20, roof.y - 38, 40, 38};

    int tried = 0;
    for (int yi = hall.cell().yi - 9; yi < hall.cell().yi + 9; yi++)
        for (int xi = hall.cell().xi - 9; xi < hall.cell().xi + 9; xi++) {
            // A small plot takes 4 by 4 cells; positions that the hall or other things block are
            // skipped.
            if (!places.CheckPlace(CellUtil::GetRange(xi, yi, 4, 4, Direction::DOWN))) continue;
            Entity& land = places.Place(small, xi, yi, false);
            // The board is measured for both states of a plot, since its signs depend on the flag.
            for (int flag : {LandComponent::FLAG_GIVE, LandComponent::FLAG_PLACE_ENTRANCE}) {
                land.land().flag = flag;
                Rect board = BoardAreaOf(land).value();
                // Edges that only touch do not count as hiding.
                bool hides = board.x < buttons.Right() && buttons.x < board.Right() &&
                             board.y < buttons.Bottom() && buttons.y < board.Bottom();
                CHECK_MESSAGE(!hides, "a plot at ", xi, " ", yi);
                constexpr int kPanel = 62, kAbovePlot = 45;
                Pos middle = AppData::ToScreenPos(world, float((xi + 2) * world.map().stepX), 0,
                                                  float((yi + 2) * world.map().stepZ), true);
                // The panel ends at 62. Only a plot whose middle is below 62 + 45 = 107 has room
                // for its signs under the panel, so higher plots are not held to this.
                if (middle.y > kPanel + kAbovePlot) CHECK(board.y >= kPanel);
            }
            // The plot goes again, so that it does not block the next position, which may overlap
            // it.
            lands.DestroyLand(&land);
            tried++;
        }
    // Makes sure that the loops did not skip nearly everything.
    CHECK(tried > 9);
}

TEST_CASE("the signs of neighbouring plots never hide each other, wherever the player looks") {
    View view;
    World& world = view.world;
    auto& places = world.system<LandPlaceSystem>();
    // Steps of 4 put the plots edge to edge, five in each direction, except where the hall is in
    // the way.
    for (int yi = 131; yi < 150; yi += 4)
        for (int xi = 131; xi < 150; xi += 4)
            if (places.CheckPlace(CellUtil::GetRange(xi, yi, 4, 4, Direction::DOWN)))
                places.Place(ChipCalled("Small plot"), xi, yi, false).land().flag =
                    LandComponent::FLAG_GIVE;
    Pos hall = AppData::ToScreenPos(&view.hall(), false);
    int pairs = 0;
    // Moves the view sideways in 36 steps, as the boards are computed anew for each view.
    for (int x = -240; x < 120; x += 10) {
        Deref(world.camera()).position().Set(float(hall.x + x), float(hall.y - 200), 0);
        List<Rect> boards = BoardsInView(world);
        // j stays below i, so each pair is compared once and no board with itself.
        for (size_t i = 0; i < boards.size(); i++)
            for (size_t j = 0; j < i; j++, pairs++) {
                const Rect &a = boards[i], &b = boards[j];
                bool apart =
                    a.Right() <= b.x || b.Right() <= a.x || a.Bottom() <= b.y || b.Bottom() <= a.y;
                CHECK_MESSAGE(apart, "plots ", i, " and ", j, ", view at ", x);
            }
    }
    CHECK(pairs > 9);
}

TEST_CASE("the names of shops never hide the buttons above the town hall") {
    View view;
    World& world = view.world;
    const Entity& hall = view.hall();
    AppData::SetStartFlag(AppData::ResidentAdd, true);
    REQUIRE(world.system<TownSystem>().GetHallButtons(*hall.facility().belongTown).invite);
    Pos place = AppData::ToScreenPos(&hall, false);
    Deref(world.camera()).position().Set(float(place.x - 120), float(place.y - 260), 0);
    Pos roof = RoofOf(hall);
    const MapChipData& office = ChipCalled("Job office");
    int tried = 0;
    for (auto [xi, yi] : CellUtil::GetRange(136, 136, 9, 9, Direction::DOWN)) {
        if (!ChipPlaceSystem::CheckPlace(world, xi, yi, 0, &office)) continue;
        ChipPlaceSystem::PlaceChip(world, {.xi = xi, .yi = yi, .chip = &office});
        Graphics g;
        g.BeginPaint(240, 320);
        world.system<FacilitySystem>().DrawDynamic(g);
        g.EndPaint();
        // An office outside the view draws no name, so it is neither checked nor counted.
        if (view.stage.Shows("Job office")) {
            const RectangleF& name = view.stage.Drawn("Job office").area;
            bool hides = name.left < float(roof.x + 20) && float(roof.x - 20) < name.right &&
                         name.top < float(roof.y) && float(roof.y - 38) < name.bottom;
            CHECK_MESSAGE(!hides, "an office at ", xi, " ", yi);
            tried++;
        }
        // Only one office may stand at a time, or the name that is looked up could belong to
        // another one.
        DestructSystem::DestructChip(world, {.xi = xi, .yi = yi});
    }
    CHECK(tried > 9);
}

TEST_CASE("a finger that presses a button does not select the plot below") {
    View view;
    World& world = view.world;
    auto& lands = world.system<LandSystem>();
    Entity& land = world.system<LandPlaceSystem>().Place(ChipCalled("Small plot"), 130, 130, false);
    const MapComponent& map = world.map();
    // One cell in from the corner of the plot at 130, 130, and so on its ground.
    Pos at = Coordinate::CellLocationToIsometric(131, 131, map.stepX, map.stepZ);
    world.Send(EventType::CameraTouchDown, at);  // comes for every finger
    CHECK(!lands.GetLastSelectLand());
    world.Send(EventType::CameraTouchClick, at);  // only comes if there was no button
    CHECK(lands.GetLastSelectLand() == &land);
}
