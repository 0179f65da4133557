/*
 * Compares the depths that entities have after InsertZSortObject, where the greater depth is the
 * one in front. One case opens an area with a boss and looks at boss, chest and mist; the other
 * builds a lab in each direction and puts a person at its door. Both start a new game in the main
 * world, because the entities are looked up there.
 */
#include "game/view/render_system.h"

#include "game/ai/character_factories.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/map_chip_data.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/stage.h"
#include "game/map/area_system.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_hide_system.h"
#include "game/map/map_system.h"

namespace game {

TEST_CASE("neither a chest in the mist nor the mist itself is drawn over a boss") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    auto& areas = world.system<AreaSystem>();
    // OpenArea is reached for areas with a boss, and the first one that really opens ends the
    // loop.
    for (const AreaData& area : Data::areaData)
        if (area.boss != -1 && areas.OpenArea(area.id)) break;
    stage.Wait();
    Entity* boss = nullptr;
    for (Entity& e : world.GetSubSet(ComponentType::Enemy))
        if (e.monster().Check(MonsterComponent::FLAG_BOSS)) boss = &e;
    REQUIRE(boss);
    Location at = At(*boss);
    // The chest lies two cells before the boss on both axes, so it stays outside the 3 x 3 block
    // that is turned into territory below.
    Entity* chest = nullptr;
    for (Entity& e : world.GetSubSet(ComponentType::Treasure))
        if (At(e) == Location{at.x - 2, at.y - 2}) chest = &e;
    REQUIRE(chest);

    auto& render = world.system<RenderSystem>();
    auto isInFront = [&] {
        for (Entity* e : {boss, chest}) render.InsertZSortObject(*e);
        return boss->depth().depth > chest->depth().depth;
    };
    CHECK(isInFront());
    // This frees the boss and its neighbours while the chest's cell is left as it was, and the
    // order must hold in that mixed state too.
    for (int x = at.x - 1; x <= at.x + 1; x++)
        for (int y = at.y - 1; y <= at.y + 1; y++) AreaSystem::ToTerritory(world, x, y, 0);
    CHECK(isInFront());
    Entity* mist = MapHideSystem::GetSmoke(MapSystem::GetMapChip(world, at.x + 2, at.y + 2, false));
    REQUIRE(mist);
    render.InsertZSortObject(*mist);
    CHECK(boss->depth().depth > mist->depth().depth);
}

TEST_CASE("who is before the door of a building is drawn behind it if it was turned away") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    auto& render = world.system<RenderSystem>();
    Location shore{120, 130};
    Entity& ruler = *world.CreateHuman({.job = 0, .at = shore, .gender = 0});
    for (int dir : Direction::DIRECTIONS) {
        // The labs stand four cells apart along x, so the lab of one direction does not take the
        // cell of another.
        Location at{shore.x + 4 * dir, shore.y};
        const auto* lab = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_LAB);
        ChipPlaceSystem::PlaceChip(
            world, {.xi = at.x, .yi = at.y, .dir = dir, .chip = lab, .force = true});
        Entity* building = MapSystem::GetMapChip(world, at.x, at.y, true);
        REQUIRE(building);
        REQUIRE(building->hasFacility());
        Vector3 door = FacilitySystem::GetUserPosition(*building);
        ruler.position().Set(door.x, 0, door.z);
        for (Entity* e : {building, &ruler}) render.InsertZSortObject(*e);
        bool isBefore = ruler.depth().depth > building->depth().depth;
        CHECK(isBefore == (dir == Direction::RIGHT || dir == Direction::DOWN));
    }
}

}  // namespace game
