#include "game/view/render_system.h"

#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/stage.h"
#include "game/map/area_system.h"

namespace game {

TEST_CASE("a chest in the mist is not drawn over the boss in front of it") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    auto& areas = world.system<AreaSystem>();
    for (const AreaData& area : Data::areaData)
        if (area.boss != -1 && areas.OpenArea(area.id)) break;
    stage.Wait();
    Entity* boss = nullptr;
    for (Entity& e : world.GetSubSet(ComponentType::Enemy))
        if (e.monster().Check(MonsterComponent::FLAG_BOSS)) boss = &e;
    REQUIRE(boss);
    Location at = At(*boss);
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
    for (int x = at.x - 1; x <= at.x + 1; x++)
        for (int y = at.y - 1; y <= at.y + 1; y++) AreaSystem::ToTerritory(world, x, y, 0);
    CHECK(isInFront());
}

}  // namespace game
