// Reservations of things on the ground, and how long these things last.
#include "game/ai/character_factories.h"
#include "game/data/param.h"
#include "game/economy/material_system.h"
#include "game/economy/stock_system.h"
#include "game/ecs/components.h"
#include "game/fixture/realm.h"

#include <doctest/doctest.h>

using namespace game;

TEST_CASE("piles wait for their carrier, and disappear if nobody comes") {
    Realm realm;
    World& world = realm.world;
    auto& materials = world.system<MaterialSystem>();
    // All piles have the same material and place, so that they can be joined.
    auto pile = [&](int num) -> Entity& {
        return world.CreateMaterial(Location{100, 100}, 1, num);
    };
    auto settle = [&]() -> Entity& {
        return world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({});
    };
    Entity &ann = settle(), &bob = settle(), &kept = pile(3), &left = pile(4);
    GatherableComponent& gatherable = kept.gatherable();

    REQUIRE(gatherable.Reserve(&ann));
    CHECK_FALSE(gatherable.Reserve(&bob));
    // Bob holds no reservation, so his cancelling must not end Ann's.
    gatherable.Cancel(&bob);
    CHECK(gatherable.isBusy());

    // Somebody with another task has given up the reservation.
    ann.ai().subject4 = &kept;
    materials.Update(0);
    CHECK(gatherable.carrier == &ann);
    ann.ai().subject4 = &left;
    materials.Update(0);
    CHECK(gatherable.isFree());
    // The reservation is renewed, so that this pile does not age in the next part.
    ann.ai().subject4 = &kept;
    REQUIRE(gatherable.Reserve(&ann));

    // Only things without a reservation get older.
    gatherable.lifeFrame = left.gatherable().lifeFrame = 2;
    materials.Update(0);
    CHECK(left.hasGatherable());
    materials.Update(0);
    CHECK_FALSE(left.hasGatherable());
    // The entity is not gone at once: it can no longer be gathered, and its animation is marked to
    // destroy it.
    CHECK(left.modifyAnimation().destroy);
    CHECK(kept.hasGatherable());

    // Piles can be joined and divided.
    Entity &more = pile(5), &one = pile(1);
    StockSystem::PushStock(more, &kept);
    CHECK(kept.stock().num == 8);
    CHECK_FALSE(IsAlive(&more));
    // The function creates the pile for the part taken: 8 becomes 3 and 5.
    Entity* part = StockSystem::PopStock(&kept, 3, [&](int num) { return &pile(num); });
    CHECK(part->stock().num == 3);
    CHECK(kept.stock().num == 5);
    // Taking everything returns the pile itself instead of a new one.
    CHECK(StockSystem::PopStock(&one, 1, [&](int num) { return &pile(num); }) == &one);
    Entity &many = pile(20'000), &others = pile(20'000);
    // A full pile takes no more, and the rest stays in the other one, so the sum remains 40,000.
    StockSystem::PushStock(others, &many);
    CHECK(many.stock().num == StockComponent::kMost);
    CHECK(others.stock().num == 40'000 - StockComponent::kMost);
}
