// The colours of the ground while the player edits the town.
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"

using namespace game;

TEST_CASE("the ground under a removed thing no longer has the colour for removable things") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    const Location at = At(Build(world, "Well"));
    const MapComponent& map = world.map();
    Pos middle = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
    PositionComponent& camera = world.camera()->position();
    camera.x = float(middle.x - 120), camera.y = float(middle.y - 160);
    auto light = [&] {
        world.LateUpdate();
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        return ground->hasColor() ? ground->color().g : -1;
    };
    auto& mode = world.system<DestructSystem>();
    mode.SetEnabled(true);
    CHECK(light() == 255);
    DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    CHECK(light() == 128);
    mode.SetEnabled(false);
}

TEST_CASE("a building that is picked up to be moved stays where it is at first") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& mode = world.system<ChipReplaceSystem>();
    for (const char* name : {"Laboratory", "Well", "Mine"}) {
        CAPTURE(name);
        Entity& building = Build(world, name);
        mode.SetSrcFacility(&building);
        mode.SetEnabled(true);
        mode.Update(0);
        CHECK(mode.GetDragRect() == building.mapChipRect().ToRect());
        mode.SetEnabled(false);
    }
}
