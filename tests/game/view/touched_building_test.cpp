/*
 * Taps on a small town and checks who answers when people, buildings and mist share one point of
 * the picture. Taps builds a town with a hall, moves the camera to it and sends each tap as events
 * to the world; the answer is read from the information bars, the followed person, the buttons or
 * the toast. A screen point can lie on the picture of one thing and on the ground cell of another,
 * and many cases look for such a point. Some tap the same point again after removing what stood in
 * front, which proves that something was behind it.
 */
#include "game/view/touched_building.h"

#include <doctest/doctest.h>

#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/map/destruct_system.h"
#include "game/map/map_hide_system.h"
#include "game/progress/event_scripts.h"
#include "game/view/button_ids.h"
#include "game/view/cell_culling_system.h"
#include "game/view/cursor_render_system.h"
#include "game/view/entity_bars.h"
#include "game/view/info_system.h"
#include "game/view/projection.h"
#include "game/view/toast.h"
#include "game/view/touch_kind.h"
#include "game/view/town_area_render_system.h"

using namespace game;

namespace {

// A town with a hall, and taps that are sent to all systems.
struct Taps {
    // The members depend on each other in this order: the stage must exist before the hall is
    // built in the world, and the hall before its town can be read.
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& hall = Build(world, "Town hall");
    Entity& town = *hall.facility().belongTown;
    InfoSystem& bars = world.system<InfoSystem>();

    Taps() {
        AppData::PopAllSubForms();
        stage.Wait();
        Pos at = AppData::ToScreenPos(&hall, false);
        // Moves the ground point of the hall to (120, 160) in the picture. The culling below has
        // to run after this, or it would work with the old camera.
        Deref(world.camera()).position().Set(at.x - 120, at.y - 160, 0);
        world.system<CellCullingSystem>().LateUpdate();  // visible roofs can be tapped
    }
    // Without a home town the person is a visitor, which changes what a tap on him shows.
    Entity& Somebody(Location at, bool resident = true) {
        Entity& e = *world.CreateHuman({.job = 1, .at = at, .level = 1});
        if (resident) e.AddResident({.town = &town});
        return e;
    }
    // Aims 15 pixels above the feet, at the body, where the ground cell under the point may
    // already be another one.
    static Pos BodyOf(const Entity& e) {
        Pos feet = AppData::ToScreenPos(&e, false);
        return {feet.x, feet.y - 15};
    }
    void Tap(Pos at) {
        world.Send(EventType::CameraTouchDown, at);
        world.Send(EventType::CameraTouchClick, at);
        AppData::PopAllSubForms();  // the camera movement to a person needs the complete town form
        // Gives the bars time to react to the tap before a test looks at them.
        for (int i = 0; i < 20; i++) bars.Update(0);
    }
    // A point of the hall in the picture that is above the ground of the hall.
    Pos Roof() const {
        // The cell may be empty or hold something else, so the entity is checked before its data
        // is read.
        auto isHall = [](const Entity* e) {
            return IsAlive(e) && e->mapChip().GetData().IsTownHall();
        };
        // Climbs from the ground point one pixel at a time. The first point wins whose ground cell
        // is no longer the hall's while the hall is still the building seen there.
        Pos at = AppData::ToScreenPos(&hall, false);
        for (int up = 0; up < 100; up++, at.y--) {
            Location cell = CellAt(at);
            if (!isHall(MapSystem::GetMapChip(world, cell.x, cell.y, true)) &&
                isHall(TouchedBuilding(world, at)))
                return at;
        }
        FAIL("the hall has no roof");
        // FAIL already ends the test case; the throw spares the function a path without a result.
        throw 0;
    }
    // Treats the point as lying on the ground, so for a point on a roof this is a cell behind the
    // building.
    Location CellAt(Pos at) const {
        return Coordinate::IsometricToCellLocation(at.x, at.y, world.map().stepX,
                                                   world.map().stepZ);
    }
    // Puts mist on the ground cell under the point, which is not the cell of a building or person
    // whose picture merely reaches up there.
    void Cover(Pos point) {
        Location at = CellAt(point);
        CellSystem::AddChild(
            MapSystem::GetMapChip(world, at.x, at.y, false),
            &MapHideSystem::CreateHideSmoke(world, at.x, at.y, AreaData::STATE_OPENED));
    }
    bool Shows(int bar) const { return bars.SearchPopupBarTypeOf(bar) != nullptr; }
    const Entity* followed() const { return world.system<CursorRenderSystem>().GetCaught(); }
};

}  // namespace

TEST_CASE("if two people stand close together, the bar and the view belong to the same person") {
    Taps taps;
    // The two stand on neighbouring cells, so their pictures are close enough to be confused.
    Location place{taps.hall.cell().xi + 4, taps.hall.cell().yi + 4};
    Entity &ann = taps.Somebody(place), &ben = taps.Somebody({place.x + 1, place.y});
    // The second round also shows that bar and view change over to the other person.
    for (Entity* tapped : {&ben, &ann}) {
        taps.Tap(Taps::BodyOf(*tapped));
        CHECK(taps.followed() == tapped);
        auto* bar = dynamic_cast<popupBar::EntityBar*>(
            taps.bars.SearchPopupBarTypeOf(PopupBarIds::TypeResidentInfo));
        // Catches a missing bar as well as one of another class, since the cast gives null for
        // both.
        REQUIRE(bar);
        CHECK(bar->entity == tapped);
    }
}

TEST_CASE("a tap counts for the building that is seen there, not for a picture's empty corner") {
    Taps taps;
    Entity& front = Build(taps.world, "Watchtower");
    // One cell less in y places the second tower behind the first, so their pictures overlap.
    int x = front.cell().xi, y = front.cell().yi - 1;
    REQUIRE(ChipPlaceSystem::PlaceChip(
        taps.world, {.xi = x, .yi = y, .chip = &ChipCalled("Watchtower"), .force = true}));
    taps.world.system<CellCullingSystem>().LateUpdate();
    Entity* behind = MapSystem::GetMapChip(taps.world, x, y, true);
    Pos at = AppData::ToScreenPos(behind, false);
    CHECK(TouchedBuilding(taps.world, {at.x - 5, at.y - 40}) == behind);
    // This point is near enough to the rear tower to lie in the corner of its picture, but what is
    // seen there is the front one.
    CHECK(TouchedBuilding(taps.world, {at.x - 20, at.y - 20}) == &front);

    // "Remove" marks the same building.
    auto& remove = taps.world.system<DestructSystem>();
    remove.SetEnabled(true);
    for (auto [tap, seen] : {std::pair{Pos{at.x - 5, at.y - 40}, Location{x, y}},
                             std::pair{Pos{at.x - 20, at.y - 20}, At(front)}}) {
        // The tool takes its point from the saved cursor and not from an event, so both
        // coordinates must be set before Update.
        AppData::Saved(AppData::SAVEI_CURSOR_X) = tap.x;
        AppData::Saved(AppData::SAVEI_CURSOR_Y) = tap.y;
        remove.Update(0);
        CHECK(remove.GetDragRect().Contains(seen.x, seen.y));
    }
}

TEST_CASE("a tap on a visitor does not count for the building behind him") {
    Taps taps;
    Entity& tower = Build(taps.world, "Watchtower");
    Entity& guest = taps.Somebody({tower.cell().xi + 1, tower.cell().yi + 1}, false);
    Pos body = Taps::BodyOf(guest);
    taps.Tap(body);
    CHECK(taps.followed() == &guest);
    CHECK(!taps.Shows(PopupBarIds::TypeFacilityInfo));
    // The same point now reaches the tower, so it was the guest who kept the first tap from it.
    guest.Destroy();
    taps.Tap(body);
    CHECK(taps.Shows(PopupBarIds::TypeFacilityInfo));
}

TEST_CASE("the mist reacts to a tap only if no person or building is in front of it") {
    Taps taps;
    Pos roof = taps.Roof();
    // The mist lies on the cell under the roof point, behind the hall, so the hall has to win.
    taps.Cover(roof);
    taps.Tap(roof);
    CHECK(taps.Shows(PopupBarIds::TypeFacilityInfo));
    CHECK(!taps.Shows(PopupBarIds::TypeAssistComment));

    Entity& ann = taps.Somebody({taps.hall.cell().xi + 6, taps.hall.cell().yi + 6});
    Pos body = Taps::BodyOf(ann);
    taps.Cover(body);
    taps.Tap(body);
    CHECK(taps.Shows(PopupBarIds::TypeResidentInfo));
    CHECK(!taps.Shows(PopupBarIds::TypeAssistComment));
    // With nobody in front, the same point must reach the mist, which answers with the assist
    // comment.
    ann.Destroy();
    taps.Tap(body);
    CHECK(taps.Shows(PopupBarIds::TypeAssistComment));
}

TEST_CASE("a second touch on somebody, or on a building, lets the same bar bounce") {
    Taps taps;
    Entity& ann = taps.Somebody({taps.hall.cell().xi + 5, taps.hall.cell().yi + 5});
    for (Pos at : {Taps::BodyOf(ann), taps.Roof()}) {
        taps.Tap(at);
        const PopupBar* bar = taps.bars.GetPopupBar(0);
        REQUIRE(bar);
        taps.Tap(at);
        // Compares addresses: a new bar with the same content would not pass. An empty second
        // place shows that none was added.
        CHECK(taps.bars.GetPopupBar(0) == bar);
        CHECK(!taps.bars.GetPopupBar(1));
    }
}

TEST_CASE("a touch on a tent tells who sleeps in it") {
    Taps taps;
    Entity& ann = taps.Somebody({taps.hall.cell().xi + 5, taps.hall.cell().yi + 5});
    // An invisible person gives no bar by himself; the tent flag set further down is the one thing
    // that changes between the two taps.
    ann.AddInvisible();
    taps.Tap(Taps::BodyOf(ann));
    CHECK(!taps.Shows(PopupBarIds::TypeResidentInfo));  // in a cave
    ann.human().FlagOn(HumanComponent::FLAG_TENT);
    taps.Tap(Taps::BodyOf(ann));
    CHECK(taps.Shows(PopupBarIds::TypeResidentInfo));
}

TEST_CASE(
    "a full hall reacts to a tap, also on its roof, but not if somebody in front was tapped") {
    Taps taps;
    AppData::SetStartFlag(AppData::ResidentAdd, true);
    auto& towns = taps.world.system<TownSystem>();
    Location door{taps.hall.cell().xi + 1, taps.hall.cell().yi + 1};
    Entity& ann = taps.Somebody(door);
    // Fills the town with people 20 cells away from the door, so Ann alone stands in front of the
    // hall. The loop relies on each new resident bringing the town closer to its limit.
    while (!TownSystem::IsResidentsFull(taps.world, &taps.town))
        taps.Somebody({door.x + 20, door.y + 20});
    // Being full does not bring up the button yet; it takes a tap on the hall.
    REQUIRE(!towns.GetHallButtons(taps.town).isFull);
    taps.Tap(Taps::BodyOf(ann));
    CHECK(!towns.GetHallButtons(taps.town).isFull);
    taps.Tap(taps.Roof());
    CHECK(towns.GetHallButtons(taps.town).isFull);

    // The hall must not offer to find people either, because nobody can be hired yet.
    AppData::SetStartFlag(AppData::GachaStart, true);
    for (JobData& job : Data::jobData) job.SubRecruitChance(999);
    auto button = std::make_shared<TouchComponent>();
    button->id = ID_BUTTON;
    // The upper half of the value names the button and the lower 16 bits hold the id of the town.
    button->value = ButtonIds::AddResident << 16 | taps.town.town().id;
    taps.world.Send(EventType::ButtonTouch,
                    TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = button}, nullptr);
    taps.stage.Wait();
    // No form on top means that the button opened nothing.
    CHECK(taps.stage.top() == nullptr);
}

TEST_CASE("while the player places something, a tap on a building does not offer people") {
    Taps taps;
    Entity& tower = Build(taps.world, "Watchtower");
    // Kept as a reference, so count() gives the present number of buttons each time.
    const Subset& buttons = taps.world.GetSubSet(ComponentType::Button);
    Pos at = AppData::ToScreenPos(&tower, false);
    // Pausing the systems stands for the time in which something is being placed. The same tap
    // afterwards adds a button, so the point does hit the tower.
    taps.world.systemManager().PauseSystems(true);
    int before = buttons.count();
    taps.world.Send(EventType::CameraTouchClick, at);
    CHECK(buttons.count() == before);
    taps.world.systemManager().PauseSystems(false);
    taps.world.Send(EventType::CameraTouchClick, at);
    CHECK(buttons.count() == before + 1);
}

TEST_CASE("a touched building site says if nobody is free to build there") {
    Taps taps;
    Location at = At(Build(taps.world, "Watchtower"));
    // The finished tower has to go first, so that the new one can start as a building site on the
    // same cell.
    DestructSystem::DestructChip(taps.world, {.xi = at.x, .yi = at.y});
    ChipPlaceSystem::PlaceChip(
        taps.world,
        {.xi = at.x, .yi = at.y, .chip = &ChipCalled("Watchtower"), .constructStart = true});
    Entity& site = *MapSystem::GetMapChip(taps.world, at.x, at.y, true);
    REQUIRE(site.hasConstruction());
    auto tells = [&] {
        // Removes older messages, which would otherwise be taken for an answer to this tap.
        Toast::Clear();
        taps.world.Send(EventType::CameraTouchClick, AppData::ToScreenPos(&site, false));
        taps.stage.Wait(2);
        return taps.stage.Shows("Nobody from Town 1 is free to build");
    };
    CHECK(tells());
    Entity& builder = taps.Somebody(at);
    // The link is set on both sides: the site knows its worker, and the worker has the site as his
    // subject.
    site.construction().workerId = builder.id();
    builder.ai().subject = &site;
    CHECK_FALSE(tells());
}

TEST_CASE("a tap marks the ground for a moment, and the land that a building gives to its town") {
    Taps taps;
    auto& cursor = taps.world.system<CursorRenderSystem>();
    auto& land = taps.world.system<TownAreaRenderSystem>();
    taps.world.Send(EventType::CameraTouchClick, taps.Roof());
    // Takes the cursor away, so that it is not mistaken for the mark on the ground.
    cursor.HideCursor();
    // An empty picture has a size too, so marks are recognised by a picture that is larger than
    // this one.
    size_t nothing = taps.stage.Paint([](Graphics&) {}).size();
    for (BaseSystem* system : std::initializer_list<BaseSystem*>{&cursor, &land}) {
        auto marks = [&] {
            return taps.stage.Paint([&](Graphics& g) { system->DrawDynamic(g); }).size() > nothing;
        };
        CHECK(marks());
        // 60 updates have to be enough for both kinds of marks to disappear.
        for (int i = 0; i < 60; i++) system->Update(1);
        CHECK_FALSE(marks());
    }
}
