// Functions that other code calls in the systems of the economy.
#include "game/data/facility_data.h"
#include "game/data/param.h"
#include "game/data/param_set_builder.h"
#include "game/economy/money.h"
#include "game/economy/queue_system.h"
#include "game/economy/stamina_system.h"
#include "game/economy/valuable_system.h"
#include "game/economy/vehicle_rental_system.h"
#include "game/fixture/town.h"
#include "game/town/owner_player_system.h"

using namespace game;

// The upper rows are free, so the case about mounts can put stables at columns 0 and 6.
constexpr const char* kTown =
    "............\n"
    "............\n"
    "............\n"
    "............\n"
    "....H.......\n"
    "............";

TEST_CASE("a queue starts at its counter; from the fourth place on people stand close together") {
    Town town("...\n...");
    const MapComponent& map = town.world.map();
    // The distance is 10 * (index + 1) and stops at 40, so places 3, 9 and 99 are the same spot,
    // and -1 counts as 0. Directions 0 to 3 lead to smaller z, larger x, larger z and smaller x.
    const struct {
        int dir, index, x, z;
    } kPlaces[] = {{0, 0, 0, -10}, {0, 2, 0, -30},  {1, 1, 20, 0}, {2, 3, 0, 40},
                   {3, 9, -40, 0}, {3, -1, -10, 0}, {2, 99, 0, 40}};
    for (auto [dir, index, x, z] : kPlaces) {
        CAPTURE(dir);
        CAPTURE(index);
        Location place = QueueSystem::GetOrderPosition(town.world, 5, 6, dir, index);
        CHECK(place.x == 5 * map.stepX + x);
        CHECK(place.y == 6 * map.stepZ + z);
    }
}

TEST_CASE("treasures affect all residents, except characters of other players") {
    Town town("...\n...");
    Entity &own = town.Settle({0, 0}), &guest = town.Settle({1, 0});
    guest.AddOwnerPlayer({.friendId = "4711"});
    CHECK(GetFrindIdInt(guest.ownerPlayer()) == 4711);
    // Both start with the same values, so a difference afterwards comes from the friend id alone.
    // The maximum is read back below instead of assumed to be 50.
    for (Entity* e : {&own, &guest}) e->parameter()[Param::HP].Set(10, 50, true);
    int most = own.parameter()[Param::HP].maxValue();
    ApplyResidentsParamMaxValueUp(Param::HP, 20);
    ApplyResidentsParamValueUp(Param::HP, 5);
    CHECK(own.parameter()[Param::HP].maxValue() == most + 20);
    // 10 + 5. The 20 more in the maximum did not raise the value itself.
    CHECK(own.parameter()[Param::HP].value() == 15);
    CHECK(guest.parameter()[Param::HP].maxValue() == most);
    CHECK(guest.parameter()[Param::HP].value() == 10);
}

TEST_CASE("a mount is lent until it comes back, and not after its stable has gone") {
    Town town(kTown);
    const MapChipData* chip = Data::mapChipData.First(
        [](const MapChipData& c) { return c.category == MapChipData::CATEGORY_STABLE; });
    REQUIRE(chip);
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world, {.xi = Town::kCorner.x, .yi = Town::kCorner.y, .chip = chip, .force = true}));
    Entity &stable = town.BuildingAt({0, 0}), &rider = town.Settle({3, 0});
    auto& stables = town.world.system<VehicleRentalSystem>();
    CHECK_FALSE(stables.SearchRental(&stable));
    REQUIRE(stables.ReserveToRent(&stable, &rider));
    CHECK(stables.SearchRental(&stable)->tenant == &rider);
    // Removing the stable also ends the loan, so the rider is no longer its tenant.
    stables.RemoveRentalFacility(stable);
    CHECK_FALSE(stables.SearchRental(&stable));
    CHECK(stables.SerachRentableFacilities(&town.town()).empty());
    stables.AddRentalFacility(stable);
    // Adding the same stable twice must not list it twice.
    stables.AddRentalFacility(stable);
    CHECK(stables.SerachRentableFacilities(&town.town()) == Entities{&stable});

    // Somebody who takes another mount returns the first one.
    REQUIRE(ChipPlaceSystem::PlaceChip(
        town.world,
        {.xi = Town::kCorner.x + 6, .yi = Town::kCorner.y, .chip = chip, .force = true}));
    REQUIRE(stables.ReserveToRent(&town.BuildingAt({6, 0}), &rider));
    // A rider holds one mount at a time: reserving this one gives the other back, so that stable
    // can be rented again.
    REQUIRE(stables.ReserveToRent(&stable, &rider));
    CHECK(stables.IsRentable(&town.BuildingAt({6, 0})));

    // Loading replaces the entities, so the references from before must not be used after it. The
    // ids stay the same and lead to the new stable, and the system is fetched again as well.
    int64_t lent = stable.id(), to = rider.id();
    town.Load(town.Save());
    const Entity* tenant =
        town.world.system<VehicleRentalSystem>().TenantOf(town.world.GetEntity(lent));
    REQUIRE(tenant);
    CHECK(tenant->id() == to);
}

TEST_CASE("a town hall takes as much energy as fits, and diamonds are paid or not") {
    Town town(kTown);
    Entity& hall = *town.town().town().townhall;
    hall.parameter()[Param::Stamina].Full();
    // Leaves room for exactly 3. The return value is what did not fit: 2 of 5 the first time, and
    // all 5 when the hall is full.
    hall.parameter()[Param::Stamina].Sub(3);
    CHECK(StaminaSystem::AddStaminaToTownhall(5, hall) == 2);
    CHECK(StaminaSystem::AddStaminaToTownhall(5, hall) == 5);

    // Works with any purse: with at least 1 the payment succeeds and takes 1, and with 0 it is
    // refused and the purse stays at 0.
    int purse = AppData::GetCoin();
    CHECK(AppData::PayCoin(1) == (purse >= 1));
    CHECK(AppData::GetCoin() == std::max(purse - 1, 0));
}

TEST_CASE("a set of parameters keeps the first one of each id") {
    // The second HP is dropped, not merged, so the value is 3 and the count 2. In the long form of
    // Add, the numbers after the id are value, maximum, level and highest level, hence 8 for MP.
    ParamSet set = ParamSetBuilder()
                       .Add(Param::HP, 3, 9)
                       .Add(Param::HP, 5, 5)
                       .Add(Param::MP, 1, 2, 4, 8, 0, 16)
                       .Build();
    CHECK(set.count() == 2);
    CHECK(set[Param::HP].value() == 3);
    CHECK(set[Param::MP].maxLevel() == 8);
}
