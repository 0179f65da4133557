// The colours of the ground while the player edits the town.
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/chip_place_system.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/view/cell_marks.h"

using namespace game;

TEST_CASE("the ground under a removed thing no longer has the colour for removable things") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    const Location at = At(Build(world, "Well"));
    const MapComponent& map = world.map();
    // Moves the camera so that the middle of the cell is 120 to the right of it and 160 below.
    // With a middle of (500, 300), the camera goes to (380, 140).
    Pos middle = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
    PositionComponent& camera = world.camera()->position();
    camera.x = float(middle.x - 120), camera.y = float(middle.y - 160);
    // Returns the green part of the ground's colour, or -1 if the ground has none. LateUpdate
    // comes first, so that the colour is read after the changes have been taken in.
    auto light = [&] {
        world.LateUpdate();
        // With false this is the ground itself and not the building that stands on it.
        const Entity* ground = MapSystem::GetMapChip(world, at.x, at.y, false);
        return ground->hasColor() ? ground->color().g : -1;
    };
    auto& mode = world.system<DestructSystem>();
    mode.SetEnabled(true);
    CHECK(light() == 255);
    // The mode stays on during the removal, so the ground has to change from 255 to 128 without
    // the mode being started again.
    DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
    CHECK(light() == 128);
    mode.SetEnabled(false);
}

// Guests walk from signpost to signpost.
TEST_CASE("a signpost has another mark once there is a second one within reach") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Location at = At(Build(world, "Town hall"));
    auto& mode = world.system<ChipPlaceSystem>();
    const MapChipData& signpost = ChipCalled("Signpost");
    // Keeps only the texture coordinates. The same mark then gives the same list at any place on
    // the screen.
    auto look = [](const std::vector<Gpu::Vertex>& picture) {  // wherever it is drawn
        std::vector<std::pair<float, float>> texels;
        for (const Gpu::Vertex& vertex : picture) texels.emplace_back(vertex.u, vertex.v);
        return texels;
    };
    auto mark = look(stage.Paint([](Graphics& g) { DrawMark(g, 99, 99, CellMark::Candidate); }));
    // Each round builds one more signpost. In the first there is only one, so the mark must be
    // missing. In the second there are two, and it must appear.
    for (bool isReached : {false, true}) {
        CAPTURE(isReached);
        at = At(Build(world, "Signpost"));
        const MapComponent& map = world.map();
        Pos middle = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
        PositionComponent& camera = world.camera()->position();
        camera.x = float(middle.x - 120), camera.y = float(middle.y - 160);
        mode.SetEnabled(true);
        mode.SetMapChipData(signpost);
        mode.Update(0);
        auto drawn = look(stage.Paint([&](Graphics& g) { mode.DrawDynamic(g); }));
        // Looks for the texels of the mark as one unbroken run within the whole picture.
        CHECK(std::ranges::search(drawn, mark).empty() != isReached);
        mode.SetEnabled(false);
    }
}

TEST_CASE("a building that is picked up to be moved stays where it is at first") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    auto& mode = world.system<ChipReplaceSystem>();
    for (const char* name : {"Laboratory", "Well", "Mine"}) {
        CAPTURE(name);
        Entity& building = Build(world, name);
        // The building is set before the mode is switched on, and the first Update follows. The
        // rectangle must then be that of the building, before any input has moved it.
        mode.SetSrcFacility(&building);
        mode.SetEnabled(true);
        mode.Update(0);
        CHECK(mode.GetDragRect() == building.mapChipRect().ToRect());
        // Ends the mode, as the next building is picked up in the same world.
        mode.SetEnabled(false);
    }
}
