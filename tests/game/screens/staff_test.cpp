// A person who gets a workplace begins to work there, and afterwards is free again.
#include "app/touch.h"
#include "base/bit_util.h"
#include "base/cell_util.h"
#include "game/ai/character_factories.h"
#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/land_place_system.h"
#include "game/screens/people/open.h"
#include "game/screens/town/open.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "game/view/touch_kind.h"

using namespace game;

TEST_CASE("a lookout can be chosen and dismissed") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& tower = Build(world, "Watchtower");
    Entity& town = *world.system<TownSystem>().currentTown();
    Entity& guard = world.CreateHuman({.job = 13, .at = Location{150, 150}, .town = &town})
                        ->AddResident({.town = &town});
    guard.human().name = "Ida";

    stage.Open(CreateStaffAssignForm(&tower));
    CHECK(stage.Shows("Not set"));
    stage.Tap("Not set");
    stage.Tap("Ida");
    CHECK(stage.Shows("Ida"));
    // For a lookout the choice counts at once, without "Confirm". The building and the person each
    // keep their side of it, so both are checked.
    CHECK(tower.facility().GetFirstStaff() == &guard);
    CHECK(guard.ai().priorityState == HumanComponent::STATE_LOOKOUT);
    stage.Tap("Stand down");
    CHECK(stage.Shows("Not set"));
    // Standing down must clear both sides. A person who kept the state would go on working for a
    // building that no longer knows them.
    CHECK(tower.facility().NotAnyStaff());
    CHECK(guard.ai().priorityState == 0);
}

// The list of buildings can open this screen while another town is selected.
TEST_CASE("a workplace is offered to the people of its own town") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    // Takes the town from the building itself, because with two towns the current one need not be
    // the one meant.
    Entity& home = *Build(world, "Town hall").facility().belongTown;
    Entity& tower = Build(world, "Watchtower");
    Entity& other = *Build(world, "Town hall").facility().belongTown;
    // Both people have the same job and place, so only their town can decide who is offered.
    for (auto [town, name] : {std::pair(&home, "Ida"), std::pair(&other, "Eve")})
        world.CreateHuman({.job = 13, .at = Location{150, 150}, .town = town})
            ->AddResident({.town = town})
            .human()
            .name = name;

    // Selects the wrong town on purpose: a list made from the current town would show Eve instead
    // of Ida.
    world.system<TownSystem>().SetCurrentTown(&other);
    stage.Open(CreateStaffAssignForm(&tower));
    stage.Tap("Not set");
    CHECK(stage.Shows("Ida"));
    CHECK_FALSE(stage.Shows("Eve"));
}

// Otherwise another town would pay for the house.
TEST_CASE("a plot is offered to the people of its own town") {
    constexpr PointF kNextTown{226, 25};
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Build(world, "Town hall");
    auto& towns = world.system<TownSystem>();
    auto& plots = world.system<LandPlaceSystem>();
    Entity* land = nullptr;
    // Tries the cells row by row until a 4 by 4 plot fits; cell 160, for example, is xi 4 and yi
    // 1. The loop ends with the first plot placed, because land is then set.
    for (int cell = 0; !land && cell < 156 * 156; cell++)
        if (int xi = cell % 156, yi = cell / 156;
            plots.CheckPlace(CellUtil::GetRange(xi, yi, 4, 4, Direction::DOWN)))
            land = &plots.Place(ChipCalled("Small plot"), xi, yi, false);
    REQUIRE(land);

    // Shows first that a tap at this point does change the town in an ordinary list. Without this,
    // the last check would also pass if the tap hit nothing.
    stage.Open(CreateResidentList());
    const Entity* looked = towns.currentTown();
    stage.Tap(kNextTown);
    CHECK(towns.currentTown() != looked);
    stage.Leave();

    auto board = std::make_shared<TouchComponent>();
    board->id = ID_BUTTON;
    // The value carries both the kind of button and the id of the plot, joined by their bits.
    board->value = VALUE_LAND_GIVE | land->land().id;
    world.Send(EventType::ButtonTouch,
               TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = board}, nullptr);
    stage.Wait();
    CHECK(stage.Shows("New owner"));
    // The button must switch to the town of the plot, whichever town was selected before.
    CHECK(towns.currentTown() == LandSystem::FindTown(*land));
    // The same tap as above must have no effect here, since the plot belongs to one town only.
    stage.Tap(kNextTown);
    CHECK(towns.currentTown() == LandSystem::FindTown(*land));
}

// The choice for the cart is valid only after it was confirmed.
TEST_CASE("a cart needs a driver and another town; without a cargo it says so") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& home = *world.system<TownSystem>().currentTown();
    Build(world, "Town hall");
    auto& towns = world.system<TownSystem>();
    // Does not rely on the order of the list: whichever of the two towns is not home becomes the
    // other one.
    Entity& other = *(towns.towns()[0] == &home ? towns.towns()[1] : towns.towns()[0]);
    home.town().name = "Here", other.town().name = "There";
    towns.SetCurrentTown(&home);
    Entity& park = Build(world, "Cart park");
    Entity& driver = world.CreateHuman({.job = 4, .at = Location{150, 150}, .town = &home})
                         ->AddResident({.town = &home});
    driver.human().name = "Ida";

    // Moves down the list until the cargo is visible, at most nine times, because only a text on
    // the screen can be tapped.
    auto chooseCargo = [&](const char* cargo) {
        stage.Tap("Brings");
        for (int i = 0; i < 9 && !stage.Shows(cargo); i++) stage.Press(KEY_DOWN);
        stage.Tap(cargo);
        CHECK(stage.Shows(cargo));
    };
    // Opens the screen and picks the driver and the town to fetch from, but leaves it open, so
    // that each test step can confirm or cancel.
    auto chooseDriver = [&] {
        stage.Open(CreateStaffAssignForm(&park));
        stage.Tap("Posted");
        stage.Tap("Ida");
        stage.Tap("From");
        stage.Tap("There");
    };
    chooseDriver();
    chooseCargo("Wood");
    // Goes back without "Confirm", which must drop the driver, the town and the cargo.
    stage.Press(KEY_SOFT2);
    CHECK(park.facility().NotAnyStaff());

    chooseDriver();
    stage.Tap("Confirm");
    CHECK(stage.Shows("Choose what it brings"));
    CHECK(park.facility().GetFirstStaff() == &driver);
    // The driver is accepted without a cargo, and -1 stands for none chosen. It also shows that
    // "Wood" from the cancelled visit was not kept.
    CHECK(driver.ai().bi[BKI::TRANSPORT_CARGO_PARAM_ID] == -1);

    stage.Open(CreateStaffAssignForm(&park));
    // Only the cargo is chosen this time; the driver and the town come from the visit that was
    // confirmed.
    chooseCargo("Meals");
    stage.Tap("Confirm");
    CHECK(stage.Shows("This town has no place"));
    // The warning does not stop the order. "Meals" is stored as two values, the general kind Item
    // and an option that narrows it to food, and the other town by its entity id.
    CHECK(driver.ai().bi[BKI::TRANSPORT_CARGO_PARAM_ID] == Param::Item);
    CHECK(driver.ai().bi[BKI::TRANSPORT_CARGO_OPTION] == ItemData::FLAG_TRANSPORT_FOOD);
    CHECK(driver.ai().bl[BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID] == other.id());
}

TEST_CASE("work in a building is paid by its town") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    const Entity* home = Build(world, "Town hall").facility().belongTown;
    const Entity& tower = Build(world, "Watchtower");
    auto& towns = world.system<TownSystem>();
    towns.SetCurrentTown(Build(world, "Town hall").facility().belongTown);
    // The last check means something only if the tower's town is not selected already.
    REQUIRE(towns.currentTown() != home);
    auto button = std::make_shared<TouchComponent>();
    button->id = ID_BUTTON;
    button->value = ButtonIds::Assign;
    // The id of the building travels in two halves, which the button carries as its last two
    // arguments.
    auto [high, low] = BitUtil::Split(tower.id());
    button->option.args = {0, 0, 0, 0, high, low};
    world.Send(EventType::ButtonTouch,
               TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = button}, nullptr);
    CHECK(towns.currentTown() == home);
}
