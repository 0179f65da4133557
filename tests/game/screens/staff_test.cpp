// Whoever gets a post begins to work there, and who loses it strolls.
#include "game/ai/character_factories.h"
#include "game/data/param.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/screens/open.h"
#include "game/town/town_system.h"

using namespace game;

TEST_CASE("a lookout is chosen, and let go") {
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
    CHECK(tower.facility().GetFirstStaff() == &guard);
    CHECK(guard.ai().priorityState == HumanComponent::STATE_LOOKOUT);
    stage.Tap("Let go");
    CHECK(stage.Shows("Not set"));
    CHECK(tower.facility().NotAnyStaff());
    CHECK(guard.ai().priorityState == 0);
}

// The building list leads there from any town.
TEST_CASE("a post is offered to the people of its own town") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& home = *Build(world, "Town hall").facility().belongTown;
    Entity& tower = Build(world, "Watchtower");
    Entity& other = *Build(world, "Town hall").facility().belongTown;
    for (auto [town, name] : {std::pair(&home, "Ida"), std::pair(&other, "Eve")})
        world.CreateHuman({.job = 13, .at = Location{150, 150}, .town = town})
            ->AddResident({.town = town})
            .human()
            .name = name;

    world.system<TownSystem>().SetCurrentTown(&other);
    stage.Open(CreateStaffAssignForm(&tower));
    stage.Tap("Not set");
    CHECK(stage.Shows("Ida"));
    CHECK_FALSE(stage.Shows("Eve"));
}

// What was chosen for the cart counts only once it is confirmed.
TEST_CASE("a cart needs a driver and another town") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Entity& home = *world.system<TownSystem>().currentTown();
    Build(world, "Town hall");
    auto& towns = world.system<TownSystem>();
    Entity& other = *(towns.towns()[0] == &home ? towns.towns()[1] : towns.towns()[0]);
    home.town().name = "Here", other.town().name = "There";
    towns.SetCurrentTown(&home);
    Entity& park = Build(world, "Cart park");
    Entity& driver = world.CreateHuman({.job = 4, .at = Location{150, 150}, .town = &home})
                         ->AddResident({.town = &home});
    driver.human().name = "Ida";

    auto choose = [&] {
        stage.Open(CreateStaffAssignForm(&park));
        stage.Tap("Posted");
        stage.Tap("Ida");
        stage.Tap("To");
        stage.Tap("There");
        stage.Tap("Brings");
        stage.Tap("Wood");
        CHECK(stage.Shows("Wood"));
    };
    choose();
    stage.Press(KEY_SOFT2);
    CHECK(park.facility().NotAnyStaff());
    choose();
    stage.Tap("Confirm");
    CHECK(park.facility().GetFirstStaff() == &driver);
    CHECK(driver.ai().bi[BKI::TRANSPORT_CARGO_PARAM_ID] == Param::Wood);
    CHECK(driver.ai().bl[BKL::TRANSPORT_DESTINATION_TOWN_ENTITY_ID] == other.id());
}
