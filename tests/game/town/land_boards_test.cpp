/*
 * Puts a town hall on an emptied map, tries a small plot on the cells around it, and checks that
 * the plot's sign stays clear of the hall's buttons. The button rectangle is computed once from
 * the roof of the hall. A plot is placed, asked for its sign area under two flags, and destroyed
 * before the next cell is tried.
 */
#include "game/town/land_boards.h"

#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/economy/facility_buttons.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/land_place_system.h"
#include "game/town/land_system.h"

using namespace game;

TEST_CASE("the signs of a plot never hide the buttons above the town hall") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    GameForm& view = *AppData::Get().frmGame_;
    world.Destroy();
    view.Init();
    view.SetScale(100);
    ChipPlaceSystem::PlaceChip(world, {.xi = 140, .yi = 140, .chip = &ChipCalled("Town hall")});
    const Entity& hall = Deref(MapSystem::GetMapChip(world, 140, 140, true));
    auto& places = world.system<LandPlaceSystem>();
    auto& lands = world.system<LandSystem>();
    const MapChipData& small = ChipCalled("Small plot");
    Pos roof = RoofOf(hall);
    // Two button steps wide with roof.x in the middle, and 36 high with its lower edge at roof.y.
    Rect buttons{roof.x - kButtonStep, roof.y - 36, 2 * kButtonStep, 36};

    int tried = 0;
    for (int yi = hall.cell().yi - 9; yi < hall.cell().yi + 9; yi++)
        for (int xi = hall.cell().xi - 9; xi < hall.cell().xi + 9; xi++) {
            if (!places.CheckPlace(CellUtil::GetRange(xi, yi, 4, 4, Direction::DOWN))) continue;
            Entity& land = places.Place(small, xi, yi, false);
            for (int flag : {LandComponent::FLAG_GIVE, LandComponent::FLAG_PLACE_ENTRANCE}) {
                land.land().flag = flag;
                Rect board = lands.GetBoardArea(land).value();
                // Strict comparisons: a board that only touches the edge of the buttons does not
                // hide them.
                bool hides = board.x < buttons.Right() && buttons.x < board.Right() &&
                             board.y < buttons.Bottom() && buttons.y < board.Bottom();
                CHECK_MESSAGE(!hides, "a plot at ", xi, " ", yi);
            }
            lands.DestroyLand(&land);
            tried++;
        }
    // Without this the test would also pass if CheckPlace had refused nearly every cell.
    CHECK(tried > 9);
}
