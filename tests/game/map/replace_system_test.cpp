#include "game/map/replace_system.h"

#include "game/ai/senses.h"
#include "game/fixture/first_town.h"

using namespace game;

TEST_CASE("two buildings change places") {
    FirstTown realm;
    Entity &stall = realm.Build("にしんの屋台"), &other = realm.Build("にしんの屋台");
    Location here = At(stall), there = At(other);
    REQUIRE(realm.world.system<ReplaceSystem>().ReplaceChip(stall, other));
    CHECK(At(stall) == there);
    CHECK(At(other) == here);
    CHECK(MapSystem::GetMapChip(realm.world, here.x, here.y, true) == &other);
    CHECK_FALSE(realm.world.system<ReplaceSystem>().ReplaceChip(stall, stall));
}
