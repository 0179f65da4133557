/*
 * Plays the game through a Stage fixture and checks how buildings, paths and furniture are placed,
 * moved, paid for and removed. Most cases build a realm, close the messages that follow, and then
 * choose a chip, either by tapping through the palette or by handing it straight to
 * ChipPlaceSystem. Taps and key presses then go to the town form, usually in its build state. The
 * outcome is read back from the map, the town's points, the drag rectangle of the placing or
 * destructing system and the texts the stage shows. World, AppData and the chip data are reached
 * through global accessors, so the order of state changes, cursor moves and waits within a case
 * matters.
 */
#include <array>

#include "base/cell_util.h"
#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/data/facility_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/rank_data.h"
#include "game/debug/towns.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/first_town.h"
#include "game/fixture/new_realm.h"
#include "game/fixture/stage.h"
#include "game/map/construction_system.h"
#include "game/map/destruct_system.h"
#include "game/map/land_place_system.h"
#include "game/map/town_room.h"
#include "game/screens/town/open.h"
#include "game/view/assistant.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/projection.h"
#include "game/view/touched_building.h"

namespace game {

TEST_CASE("a choice in the palette starts the edit mode of the town") {
    Stage stage;
    stage.Open(CreateBuild());
    CHECK(stage.Shows("What shall we build?"));

    // A tap on a tab shows its page and builds nothing.
    stage.Tap("Stores");
    CHECK(stage.Shows("Timber store"));
    CHECK(stage.top());

    // The first tap shows a description, and the second one chooses.
    stage.Tap("Timber store");
    CHECK_FALSE(stage.Shows("What shall we build?"));
    REQUIRE(stage.top());
    // Another item starts again with its description, so the hay store needs two taps of its own
    // although the timber store was tapped just before.
    stage.Tap("Hay store");
    stage.Tap("Hay store");
    CHECK_FALSE(stage.top());
    GameForm& town = *AppData::Get().frmGame_;
    CHECK(town.GetState() == GameForm::STATE_BUILD);

    // The camera moves to something new. Later the player moves a building, and then the palette
    // must not open again.
    for (int state : {GameForm::STATE_CAMERA_SCROLL, GameForm::STATE_MAIN, GameForm::STATE_REPLACE})
        town.ChangeState(state);
    // A true result would mean that a stack of forms put aside by the palette had survived the
    // three state changes.
    CHECK_FALSE(FormManager::GetInstance().PopTmpStack());
}

// The game can be saved between any two updates, so the wood must always be either in the store or
// in the torch.
TEST_CASE("two touches on build in one frame build once and cost once") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Rect hall = Build(world, "Town hall").mapChipRect().ToRect();
    stage.Wait();
    AppData::PopAllSubForms();
    stage.Wait();
    const MapChipData& torch = ChipCalled("Torch");
    Location place;
    // There is no break, so the last cell that accepts a torch wins. The range covers 12 by 12
    // cells, from five before the hall's corner to six after it.
    for (Location at : CellUtil::GetRange(hall.x - 5, hall.y - 5, 12, 12, Direction::DOWN))
        if (ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &torch)) place = at;
    // Compares the address of the chip data, and the bool serves as a number below: 0 before the
    // torch stands, 1 afterwards.
    auto torches = [&] {
        return &MapSystem::GetMapChip(world, place.x, place.y, true)->mapChip().GetData() == &torch;
    };
    int wood = AppData::GetPoint(Param::Wood);
    int price = ChipPlaceSystem::GetCosts(1, torch)[0].Value;
    // Both payments are requested without a Wait between them, which puts them into the same
    // frame. The placing is passed as a callback, so it is tied to the payment and not done here.
    for (int touch = 0; touch < 2; touch++)
        ChipPlaceSystem::PayCost(1, torch, [&] {
            return ChipPlaceSystem::PlaceChip(world,
                                              {.xi = place.x, .yi = place.y, .chip = &torch});
        });
    // Looks after every single update, because a wrong state in between could be gone at the end.
    // With 50 wood and a price of 3, only 50 without a torch or 47 with one is accepted; 44 would
    // mean that it was paid twice.
    for (int i = 0; i < 30; i++) {
        stage.Wait(1);
        CHECK(AppData::GetPoint(Param::Wood) == wood - price * torches());
    }
    CHECK(torches());
    // The second touch must also end silently, without a message left open.
    CHECK_FALSE(stage.top());
}

// Following a person ties the view to her, while the choice of what to remove has to depend on the
// touched point. The case therefore starts the following first and enters the destruct state
// afterwards.
TEST_CASE("what to remove is chosen with the finger, also if the view has followed somebody") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    Entity& hall = Build(world, "Town hall");
    AppData::PopAllSubForms();
    Entity* town = world.system<TownSystem>().currentTown();
    Entity* ann = world.CreateHuman(
        {.job = 1, .at = Location{hall.cell().xi + 4, hall.cell().yi + 4}, .town = town});
    world.system<CursorRenderSystem>().StartCatch(*ann);
    stage.Wait();
    AppData::PopAllSubForms();
    AppData::Get().frmGame_->ChangeState(GameForm::STATE_DESTRUCT);
    // Waits after the tap so that the system has updated its rectangle before it is read.
    auto marked = [&](PointF at) {
        stage.Tap(at);
        stage.Wait();
        return world.system<DestructSystem>().GetDragRect();
    };
    // Only the difference counts, so it does not matter which of the two taps is evaluated first.
    CHECK(marked({80, 160}) != marked({160, 220}));
}

TEST_CASE("a player can build as many stores of a kind as the town's rank allows") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto goHome = [&] {  // closes all messages of the town
        // An open form sets the counter back, so the loop ends only after an unbroken quiet
        // stretch. After a message the counter goes on from 1, which leaves 29 further rounds that
        // must all be quiet. Closing just the visible forms would miss messages that come a few
        // frames later.
        for (int quiet = 0; quiet < 30; quiet++) {
            if (stage.top()) quiet = 0;
            AppData::PopAllSubForms();
            stage.Wait(1);
        }
    };
    goHome();
    Entity* town = world.system<TownSystem>().currentTown();
    GameForm& form = *AppData::Get().frmGame_;
    auto& place = world.system<ChipPlaceSystem>();
    const struct {
        int material;
        const char* store;
    } kKinds[] = {{Param::Iron, "Iron store"}, {Param::Treasure, "Chest yard"}};
    for (auto [material, store] : kKinds) {
        CAPTURE(store);
        // Counts afresh on each call, since the number of stores changes within the loop below.
        auto count = [&] {
            return int(world.system<WarehouseSystem>().Warehouses(town, material).size());
        };
        int rank = Param::GetValue(town, Param::Rank);
        // The limit depends on both the rank and the material, and the material's number is the
        // index into the rank's list.
        int most = Data::rankData.Get(rank).maxWarehouseNums[size_t(material)];
        // Without a free slot at the start, no attempt could succeed and the case would only test
        // the refusal.
        REQUIRE(count() < most);
        // Runs one time more than the limit, so at least one attempt meets a full town. With a
        // limit of 2 and no store yet, the counts after the three attempts are 1, 2 and 2.
        for (int tries = 0; tries <= most; tries++) {
            int before = count();
            // Relies on the materials being consecutive numbers from Grass to Iron. Topping them
            // up each time keeps a lack of material from being the reason for a refusal.
            for (int type = Param::Grass; type <= Param::Iron; type++)
                AppData::AddPoint(type, 30, town);
            const MapChipData& chip = ChipCalled(store);
            form.ChangeState(GameForm::STATE_BUILD);
            place.SetMapChipData(chip);
            MoveCursor(world, TownRoom(world).PlacesFor(chip)[0]);
            // The cursor does not move between the two presses, so both corners are the same cell
            // and one store is meant.
            stage.Press(KEY_SELECT);  // one corner …
            stage.Press(KEY_SELECT);  // … and the other
            stage.Wait(30);
            // The message must come exactly when the limit was already reached before this
            // attempt, and must not come earlier.
            CHECK(stage.Shows("More store than") == (before == most));
            form.ChangeState(GameForm::STATE_MAIN);
            // Finishes the building work at once, so that the count does not depend on how fast
            // somebody builds.
            world.system<ConstructionSystem>().CompleteAll();
            goHome();
            // Below the limit the count grows by one; at the limit it stays, as with min(2 + 1, 2)
            // = 2.
            CHECK(count() == std::min(before + 1, most));
        }
        CHECK(count() == most);
    }
}

TEST_CASE("after turning to another town in the palette, the player builds there") {
    // A point on the screen and not a cell: tapping it in the palette turns to the next town.
    constexpr PointF kNextTown{226, 25};
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    PrepareIsland(world);
    // The halls stand 60 cells apart in the same row, which gives two separate towns.
    for (int xi : {135, 75})
        ChipPlaceSystem::PlaceChip(world, {.xi = xi, .yi = 135, .chip = &ChipCalled("Town hall")});
    for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the towns
        // A moving camera counts as unrest too, because the site is compared with the middle of
        // the view further down.
        if (stage.top() || CameraScrollSystem::IsScrollingCamera()) quiet = 0;
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
    auto& towns = world.system<TownSystem>();
    REQUIRE(towns.townsCount() == 2);
    // With two towns, two turns lead to the other one and back, so each of them is the chosen one
    // once.
    for (int times = 0; times < 2; times++) {
        stage.Open(CreateBuild());
        stage.Tap(kNextTown);
        const Entity* chosen = towns.currentTown();
        stage.Tap("Stores");
        stage.Tap("Hay store");
        stage.Tap("Hay store");
        Rect site = world.system<ChipPlaceSystem>().GetDragRect();
        // The marked site must lie in the town chosen in the palette, so the view has to have gone
        // there as well.
        CHECK(towns.SearchTown(site.x, site.y) == chosen);
        // It starts in the middle of the view, which stays there afterwards.
        GameForm& form = *AppData::Get().frmGame_;
        const Pos middle = form.GetMiddle();
        const Location at = TouchedCell(world, middle);
        // Before any touch the site is a single cell, the one under the middle of the view.
        CHECK(site == Rect{at.x, at.y, 1, 1});
        form.ChangeState(GameForm::STATE_MAIN);
        CHECK(form.GetMiddle() == middle);
    }

    // A town that was looked at in a shop does not pay for a plot in this one.
    const Entity* here = towns.currentTown();
    // Changes the current town without moving the view, as a look into a shop would. Opening the
    // palette has to bring back the town in view.
    towns.SelectNextTown();
    stage.Open(CreateBuild());
    CHECK(towns.currentTown() == here);  // its prices and materials are shown
    stage.Tap("Land");
    stage.Tap("Small plot");
    stage.Tap("Small plot");
    CHECK(towns.currentTown() == here);
}

TEST_CASE("people who cook in a small house do not stand in its wall") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    BuildTown(world, "bakehouse");
    // Tells whether the cell one step away in the given direction is floor. The last argument
    // false asks for the ground there; with true, as used further down, GetMapChip gives what has
    // been placed on the cell.
    auto isFloor = [&](Location at, int dir) {
        Location step = Direction::OFFSETS[dir];
        const Entity* before = MapSystem::GetMapChip(world, at.x + step.x, at.y + step.y, false);
        return before->mapChip().GetData().type == MapChipData::TYPE_FLOOR;
    };
    const MapChipData& range = ChipCalled("Kitchen range");
    auto& place = world.system<ChipPlaceSystem>();
    auto cells = CellUtil::GetRange(
        Deref(world.GetSubSet(ComponentType::Land).entity()).land().ToRect(), Direction::DOWN);
    // Looks for a cell where the range fits but would face something other than floor if it kept
    // the direction DOWN. Only at such a cell does the check below show that the range was turned.
    auto atFront = std::ranges::find_if(cells, [&](Location at) {
        return ChipPlaceSystem::CheckPlace(world, at.x, at.y, Direction::DOWN, &range) &&
               !isFloor(at, Direction::DOWN);
    });
    REQUIRE(atFront != cells.end());
    // The form is not put into its build state here, so the system is enabled and updated by hand
    // after each key.
    place.SetEnabled(true);
    place.SetMapChipData(range);
    MoveCursor(world, *atFront);
    Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
    place.Update(0);
    stage.Wait();
    const Entity& built = *MapSystem::GetMapChip(world, atFront->x, atFront->y, true);
    REQUIRE(built.mapChip().dataId == range.id);
    // Reads the direction from the finished piece, since the system may have picked any side that
    // faces floor.
    CHECK(isFloor(*atFront, built.direction().dir));

    // A direction that the player has chosen stays, also at another place.
    const MapChipData& chair = ChipCalled("Chair");
    // Erasing invalidates atFront, so that iterator must not be used from here on.
    std::erase_if(cells, [&](Location at) {
        return !ChipPlaceSystem::CheckPlace(world, at.x, at.y, 0, &chair);
    });
    // Two different cells are needed, one to choose the direction at and another to build at.
    REQUIRE(cells.size() > 1);
    place.SetMapChipData(chair);
    const Location last = cells.back();
    // Picks a direction that faces no floor at the last cell: DOWN if that is blocked, otherwise
    // RIGHT. That RIGHT is blocked too is only assumed here and is checked at the end.
    const int toWall = isFloor(last, Direction::DOWN) ? Direction::RIGHT : Direction::DOWN;
    MoveCursor(world, cells[0]);
    place.Update(0);
    // Follows in step what the player sees: it starts with the direction the system gives the
    // chair at the first cell, and each press of the key turns it to the next one. NextDirection
    // must reach toWall at some point, or the loop would not end.
    for (int dir = ChipPlaceSystem::FacingFloor(world, chair, cells[0], chair.FrontDirection());
         dir != toWall; dir = ChipPlaceSystem::NextDirection(chair, dir)) {
        Canvas::GetInstance().KeyClickImmediate(KEY_USER1);
        place.Update(0);
        stage.Wait();
    }
    MoveCursor(world, last);
    place.Update(0);
    Canvas::GetInstance().KeyClickImmediate(KEY_SELECT);
    place.Update(0);
    stage.Wait();
    const Entity& seat = *MapSystem::GetMapChip(world, last.x, last.y, true);
    REQUIRE(seat.mapChip().dataId == chair.id);
    // Makes sure that the chosen direction really faces no floor. Otherwise a chair turned
    // automatically could pass the next check as well.
    CHECK_FALSE(isFloor(last, toWall));
    CHECK(seat.direction().dir == toWall);
}

TEST_CASE("diamonds for a monster hole are only asked if it goes back into the stock") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    BuildTown(world, "hall");
    // Takes the chip data in a form that can be changed, because the second round alters its flag.
    MapChipData& hole = Deref(Data::mapChipData.Find(ChipCalled("Monster hole").id));
    // The first round needs an infinite stock, and clearing the flag later would otherwise change
    // nothing.
    REQUIRE(hole.facilityData().infiniteStock());
    for (bool hasStock : {false, true}) {
        CAPTURE(hasStock);
        // Changes the shared chip data, so the hole placed in this round and everything after it
        // sees a limited stock.
        if (hasStock) hole.facilityData().flag &= ~FacilityData::FLAG_INFINITE_STOCK;
        Location hall = At(Deref(world.system<TownSystem>().currentTown()->town().townhall));
        // The bool counts as 0 or 1, so the second hole goes one cell further left, to hall.x - 5,
        // and not onto the place of the first.
        Location at{hall.x - 4 - hasStock, hall.y - 4};
        ChipPlaceSystem::PlaceChip(
            world, {.xi = at.x, .yi = at.y, .chip = &hole, .constructEnd = true, .force = true});
        Select(world, world.system<DestructSystem>(), at);
        stage.Wait();
        // Somebody who removes a hole with infinite stock has nothing to get back, so the question
        // may appear in the second round only.
        CHECK(stage.Shows("Keep it") == hasStock);
        AppData::PopAllSubForms();
        stage.Wait();
    }
}

TEST_CASE("the player is told when no house has room for another lodger") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    BuildTown(world, "bakehouse");
    // Each house has one Land entity, so this is also the number of lodgers that fit.
    const int houses = world.GetSubSet(ComponentType::Land).count();
    // Goes one round beyond the number of houses. With three houses, rounds 0 to 2 each place a
    // bed and round 3 finds no house left.
    for (int beds = 0; beds <= houses; beds++) {    // none of them takes two lodgers
        for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the town
            if (stage.top()) quiet = 0;
            AppData::PopAllSubForms();
            stage.Wait(1);
        }
        stage.Open(CreateBuild());
        stage.Tap("Indoors");
        // Drags the page up by 150 to bring the lodger's bed within reach of a tap.
        stage.Drag("Flower pot", 0, -150);
        stage.Wait();
        stage.Tap("Lodger's bed");
        stage.Tap("Lodger's bed");
        // The last round needs a place as well: the cell can still hold a bed, and only the room
        // for a lodger is missing.
        MoveCursor(world, TownRoom(world).PlacesFor(ChipCalled("Lodger's bed")).at(0));
        stage.Wait(1);
        // Only the first and the last round are certain. In between, the hint may depend on which
        // house the cursor happens to be in.
        if (beds == 0) CHECK_FALSE(stage.Shows("This needs a larger house"));
        if (beds == houses) CHECK(stage.Shows("This needs a larger house"));
        stage.Press(KEY_SELECT);
        stage.Wait(30);
        AppData::Get().frmGame_->ChangeState(GameForm::STATE_MAIN);
    }
}

TEST_CASE("a path over an older piece of the same path only costs its new cells") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    Rect hall = Build(world, "Town hall").mapChipRect().ToRect();
    for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the town
        if (stage.top()) quiet = 0;
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
    const MapChipData& path = ChipCalled("Dirt path");
    Location first{hall.x - 2, hall.y + 5};  // of a row of five
    // Clears the row first, so that no cell of it is a path already and each one has to be paid
    // for once.
    for (int i = 0; i < 5; i++)
        DestructSystem::DestructChip(world, {.xi = first.x + i, .yi = first.y});
    GameForm& form = *AppData::Get().frmGame_;
    world.system<ChipPlaceSystem>().SetMapChipData(path);
    form.ChangeState(GameForm::STATE_BUILD);
    // Cells are counted from the start of the row. The wait leaves time for the payment before the
    // hay is read.
    auto press = [&](int cell) {
        MoveCursor(world, {first.x + cell, first.y});
        stage.Press(KEY_SELECT);
        stage.Wait(20);
    };
    int hay = AppData::GetPoint(Param::Grass);
    // The third number is the total paid so far, at one hay per cell. Cells 1 to 2 cost 2; cells 0
    // to 4 add only 0, 3 and 4, which makes 5; cells 2 to 3 are paved already, so it stays at 5.
    for (auto [from, to, cells] : {std::array{1, 2, 2}, {0, 4, 5}, {2, 3, 5}}) {
        CAPTURE(from);
        press(from);
        press(to);
        CHECK(AppData::GetPoint(Param::Grass) == hay - cells);
    }
    // After a line nothing is marked. The next touch only chooses a place, also on the new piece.
    auto& place = world.system<ChipPlaceSystem>();
    form.ChangeState(GameForm::STATE_MAIN);
    const Location last{first.x + 3, first.y};
    // Opens a gap at cell 3 of the finished path, so that the line from 2 to 3 has one new cell to
    // pave.
    DestructSystem::DestructChip(world, {.xi = last.x, .yi = last.y});
    place.SetMapChipData(path);
    form.LookAt(last);
    form.ChangeState(GameForm::STATE_BUILD);
    press(2);
    press(3);
    // A width of zero means that no cell is marked.
    CHECK(place.GetDragRect().width == 0);
    const MapComponent& map = world.map();
    Pos at = Coordinate::CellLocationToIsometric(last.x, last.y, map.stepX, map.stepZ);
    // Turns the cell's place in the town into a point on the screen by subtracting the camera. It
    // reads the camera at every tap, in case the view has moved.
    auto tap = [&] { stage.Tap(PointF{float(at.x - form.camX_), float(at.y - form.camY_)}); };
    tap();
    CHECK(place.GetDragRect().Contains(last.x, last.y));
    CHECK_FALSE(stage.Shows("Pave up to where?"));
    tap();
    CHECK(stage.Shows("Pave up to where?"));
}

TEST_CASE("a tap moves a building that cannot stand there, and builds it where it can") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    Location hall = At(Build(world, "Town hall"));
    for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the town
        if (stage.top()) quiet = 0;
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
    GameForm& form = *AppData::Get().frmGame_;
    auto& place = world.system<ChipPlaceSystem>();
    const MapChipData& fountain = ChipCalled("Fountain");
    form.LookAt(hall);
    place.SetMapChipData(fountain);
    form.ChangeState(GameForm::STATE_BUILD);
    stage.Wait(1);
    // Taps the cell and returns the upper left corner of the marked site, which shows where the
    // building has gone. The camera is read anew each time.
    auto tap = [&](Location cell) {
        const MapComponent& map = world.map();
        Pos at = Coordinate::CellLocationToIsometric(cell.x, cell.y, map.stepX, map.stepZ);
        stage.Tap(PointF{float(at.x - form.camX_), float(at.y - form.camY_)});
        return Location{place.GetDragRect().x, place.GetDragRect().y};
    };
    Location at{hall.x, hall.y + 1};
    CHECK(place.GetDragRect().Contains(at.x, at.y));
    // The fountain cannot stand so close to the hall, so the tap only moves it there.
    CHECK(tap(at) == at);
    CHECK_FALSE(place.leavesChoice());  // "Done" has nothing to say about this place
    // Walks to the right along the row above the hall, moving the fountain with each tap, until a
    // place suits it. The condition is tested before each tap, so the first tap happens only
    // because the old place was unsuitable.
    for (at = {hall.x + 2, hall.y - 1}; !place.leavesChoice(); at.x++) tap(at);
    // The loop has already gone one cell past the last tap, so the place is read from the marked
    // site instead.
    at = {place.GetDragRect().x, place.GetDragRect().y};
    // The second tap on a place that suits the fountain builds it instead of moving it.
    tap(at);
    stage.Wait(30);  // for the payment
    CHECK(MapSystem::GetMapChip(world, at.x, at.y, true)->hasConstruction());
}

TEST_CASE("a watchtower is suggested only if the plot would fit on its land") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    PrepareIsland(world);
    const Location hall{135, 135};
    ChipPlaceSystem::PlaceChip(world,
                               {.xi = hall.x, .yi = hall.y, .chip = &ChipCalled("Town hall")});
    for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the town
        if (stage.top() || CameraScrollSystem::IsScrollingCamera()) quiet = 0;
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
    MapChipData& plot = Data::mapChipData.Get(ChipCalled("Large plot").id);
    plot.Find(false);
    // The plot is tapped twice because the first tap only shows its description.
    auto choose = [&](const char* plot) {
        stage.Open(CreateBuild());
        for (const char* text : {"Land", plot, plot}) stage.Tap(text);
    };
    // The ranges reach one cell further on the far side: 6 gives 14 by 14 cells from 129 to 142,
    // and 22 gives 46 by 46 cells from 113 to 158.
    constexpr int kTown = 6, kBeyond = 22;  // cells around the hall
    for (int reach : {kTown, kBeyond}) {
        CAPTURE(reach);
        for (Location at : CellUtil::GetRange(hall.x - reach, hall.y - reach, 2 * reach + 2,
                                              2 * reach + 2, Direction::DOWN)) {
            // Leaves a single cell free wherever both coordinates are multiples of 3, such as 132,
            // 132. One cell in nine remains, and no two of them touch, so a plot finds no room
            // between the torches.
            bool isGap = at.x % 3 == 0 && at.y % 3 == 0;  // enough for a tower
            // Skips whatever is occupied already, which in the second round includes the torches
            // of the first.
            if (!isGap && world.system<LandPlaceSystem>().IsBareGround(at.x, at.y))
                ChipPlaceSystem::PlaceChip(
                    world, {.xi = at.x, .yi = at.y, .chip = &ChipCalled("Torch"), .force = true});
        }
        choose("Large plot");
        // With torches only near the hall, the land beyond is open and a tower would help. With
        // the wide ring, the new land is just as full, so the other text must appear.
        CHECK(stage.Shows("try a watchtower") == (reach == kTown));
        CHECK(stage.Shows("a watchtower adds too little") == (reach == kBeyond));
        if (reach == kTown)
            CHECK(stage.Drawn("try a watchtower").area.left >= 0);  // the whole text is seen
        AppData::Get().frmGame_->ChangeState(GameForm::STATE_MAIN);
        stage.Wait(100);
    }
    // Grass can be removed.
    for (Location at : CellUtil::GetRange(hall.x - 5, hall.y - 5, 4, 4, Direction::DOWN)) {
        DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y, .building = true});
        // Grows grass on a block of 4 by 4 cells, so that removing it would make room for a small
        // plot.
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .chip = &ChipCalled("Tall grass"),
                                           .range = {at},
                                           .constructEnd = true});
    }
    choose("Small plot");
    CHECK(stage.Shows("No room, but the tall grass"));
}

TEST_CASE("the name of a house's owner is never drawn over the assistant's words") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    BuildTown(world, "bakehouse");
    const Entity& house = Deref(world.GetSubSet(ComponentType::Land).entity());
    Rect plot = house.land().ToRect();
    Location middle{plot.x + plot.width / 2, plot.y + plot.height / 2};
    const MapComponent& map = world.map();
    Pos cursor = Coordinate::CellLocationToIsometric(middle.x, middle.y, map.stepX, map.stepZ);
    auto& place = world.system<ChipPlaceSystem>();
    AppData::Get().frmGame_->SetCursor(cursor.x, cursor.y);
    AppData::Get().frmGame_->ChangeState(GameForm::STATE_BUILD);
    place.SetMapChipData(ChipCalled("Straw bed"));
    // Unlike the cursor above, this position serves to place the camera, so that the middle of the
    // house can be put at any wanted height of the picture.
    Pos at = AppData::ToScreenPos(world, middle.x * map.stepX, 0, middle.y * map.stepZ, false);
    int shown = 0;
    // Tries 26 heights from 60 to 310 in steps of 10, with the house in the middle of the 240 wide
    // picture each time.
    for (int y = 60; y < 320; y += 10) {
        Deref(world.camera()).position().Set(float(at.x - 120), float(at.y - y), 0);
        Graphics g;
        g.BeginPaint(240, 320);
        place.Draw(g);
        g.EndPaint();
        const std::string& name = house.land().owner()->human().name;
        // At some heights the name may be left out, which is allowed; it just must not overlap.
        if (!stage.Shows(name)) continue;
        shown++;
        // The assistant's words take the lowest kAssistPopupHeight pixels of the 320, so the name
        // has to end above them.
        CHECK(stage.Drawn(name).area.bottom <= 320 - kAssistPopupHeight);
    }
    // Guards against passing without a test: if the name were hardly ever drawn, the check in the
    // loop would say nothing.
    CHECK(shown > 5);
}

}  // namespace game
