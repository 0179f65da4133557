/*
 * Drives the view by hand and then reads its position, its angle or the current town. Flights are
 * stepped through the scroll system, keys go through the canvas, and touches go either straight to
 * the game form or as events through the world. Tests with a Stage work on the shared main world,
 * while the key test for the camera angle has a realm of its own. Sub forms that open on the way
 * are closed where they would disturb the next step.
 */
#include "game/view/camera_system.h"

#include <cmath>
#include <set>

#include "app/touch.h"
#include "game/ai/character_factories.h"
#include "game/combat/dispatch_system.h"
#include "game/data/survey_data.h"
#include "game/economy/survey_system.h"
#include "game/ecs/components/camera_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/shortcut_system.h"
#include "game/view/touch_kind.h"

using namespace game;

TEST_CASE("the view moves to a cell in steps that are limited by its speed") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    auto& flights = world.system<CameraScrollSystem>();
    GameForm& town = *AppData::Get().frmGame_;
    constexpr float kSpeed = 30;
    int steps = 0;
    // ScrollCamera moves the view inside the loop condition, so the body measures the step just
    // made, with `at` as the place before it. The call that returns true ends the loop.
    for (Pos at{town.camX_, town.camY_}; !flights.ScrollCamera(100, 120, kSpeed); steps++) {
        // Stops the test if the view never arrives, instead of looping for ever.
        REQUIRE(steps < 1000);
        float way = std::hypot(float(town.camX_ - at.x), float(town.camY_ - at.y));
        CHECK(way > 0);
        CHECK(way < 2 * kSpeed);  // the last step covers the rest in both directions
        at = {town.camX_, town.camY_};
    }
    CHECK(steps > 3);
    // camX_ and camY_ are the upper left corner of the view, so half of its size is added to
    // compare its centre with the cell.
    Pos cell = Coordinate::CellLocationToIsometric(100, 120, world.map().stepX, world.map().stepZ);
    CHECK(town.camX_ + town.GetGameWidth() / 2 == cell.x);
    CHECK(town.camY_ + town.GetGameHeight() / 2 == cell.y);
}

TEST_CASE("keys move the view from its current place, also after a touch") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    GameForm& town = *AppData::Get().frmGame_;
    Pos before{town.camX_, town.camY_};
    town.OnTouchCamera({.type = TouchEvent::TYPE_DOWN, .x = 200, .y = 200});  // on a button
    Canvas& canvas = Canvas::GetInstance();
    canvas.KeyClick(KEY_RIGHT);
    canvas.DecideKeyState();
    // MoveCursor has to run between the two DecideKeyState calls, because the key counts as
    // pressed only there.
    town.MoveCursor();
    canvas.DecideKeyState();  // releases the key
    CHECK(town.camX_ > before.x);
    // A small step shows that the view went on from where it was and did not jump because of the
    // touch at 200, 200.
    CHECK(town.camX_ < before.x + 10);
    CHECK(town.camY_ == before.y);
}

TEST_CASE("the left and right keys turn the camera") {
    Realm realm;
    auto& system = realm.world.system<CameraSystem>();
    Canvas& canvas = Canvas::GetInstance();
    auto press = [&](int key, int times) {
        for (int i = 0; i < times; i++) {
            canvas.KeyClick(key);
            canvas.DecideKeyState();
            if (system.NeedsUpdate(0)) system.Update(0);
            canvas.DecideKeyState();  // releases the key
        }
        return realm.world.camera()->camera().angle;
    };
    CHECK(press(KEY_RIGHT, 1) == 50);
    // One press turns by 5 degrees: eleven presses to the left from 50 would give -5, which
    // becomes 355.
    CHECK(press(KEY_LEFT, 11) == 355);
    CHECK_FALSE(system.NeedsUpdate(1));  // only once in a frame, also with several updates
}

TEST_CASE("the town button shows one town after the other") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    constexpr size_t kTowns = 3;
    while (world.system<TownSystem>().towns().size() < kTowns) Build(world, "Town hall");
    auto& strip = world.system<ShortcutSystem>();
    while (strip.isSliding()) strip.Update(0);
    auto button = std::make_shared<TouchComponent>();
    button->id = ID_BUTTON;
    // The upper 16 bits hold 36 and the lower ones the type of the button; the shift binds more
    // tightly than the bitwise or.
    button->value = 36 << 16 | ShortcutSystem::BUTTON_TYPE_TOWN;  // the value that the strip uses
    std::set<const Entity*> seen;
    for (size_t i = 0; i < kTowns; i++) {
        world.Send(EventType::ButtonTouch,
                   TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = button}, nullptr);
        AppData::PopAllSubForms();
        seen.insert(world.system<TownSystem>().currentTown());
    }
    // There are as many clicks as towns, so the set reaches three entries only if no click shows a
    // town again.
    CHECK(seen.size() == kTowns);
}

TEST_CASE("the panel is about the town to which the view has flown or was dragged") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    while (world.system<TownSystem>().towns().size() < 2) Build(world, "Town hall");
    auto rest = [&] {
        for (int i = 0; i < 12; i++) {
            AppData::PopAllSubForms();  // what the guide says
            stage.Wait(1);
        }
    };
    rest();
    const Entities towns = world.system<TownSystem>().towns();
    auto hall = [&](size_t i) { return At(*towns[i]->town().townhall); };
    GameForm& view = *AppData::Get().frmGame_;
    auto& flights = world.system<CameraScrollSystem>();
    for (size_t i : {0, 1}) {
        flights.StartScrollCamera(hall(i).x, hall(i).y);
        while (flights.NeedsUpdate(0)) flights.Update(0);
        view.ChangeState(GameForm::STATE_MAIN);
        rest();
        CHECK(world.system<TownSystem>().currentTown() == towns[i]);
    }
    const MapComponent& map = world.map();
    auto place = [&](size_t i) {
        return Coordinate::CellLocationToIsometric(hall(i).x, hall(i).y, map.stepX, map.stepZ);
    };
    // The view rests on the second town here. Dragging by the way from the first town to the
    // second pulls the first one into the centre. The scale is a percentage: at 200, a distance of
    // 50 becomes a drag of 100.
    int dx = (place(1).x - place(0).x) * view.GetScale() / 100,
        dy = (place(1).y - place(0).y) * view.GetScale() / 100;
    // Dividing by 200 takes half of the width and the percentage in one step.
    int x = view.GetGameWidth() * view.GetScale() / 200, y = view.GetGameHeight() / 2;
    view.OnTouchCamera({.type = TouchEvent::TYPE_DOWN, .x = x, .y = y});
    for (auto type : {TouchEvent::TYPE_GRID_DRAG, TouchEvent::TYPE_UP})
        view.OnTouchCamera({.type = type, .x = x + dx, .y = y + dy, .dx = dx, .dy = dy});
    rest();
    // The last flight made towns[1] the current town, so only the drag can have brought back
    // towns[0].
    CHECK(world.system<TownSystem>().currentTown() == towns[0]);
}

TEST_CASE("the button for people outside leads to explorers and surveys") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& town = *Build(world, "Town hall").facility().belongTown;
    auto settle = [&]() -> Entity& {
        Entity& e = *world.CreateHuman({.job = 1, .at = Location{80, 80}, .town = &town});
        return e.AddResident({.town = &town});
    };
    world.system<DispatchSystem>().AddExplorer(5, 6, settle());
    world.system<SurveySystem>().StartSurvey({&*Data::surveyData.begin()}, settle(), {90, 91});
    // Comparing vectors also fixes the order: the explorer's target comes before the place of the
    // survey.
    CHECK(world.system<ShortcutSystem>().GetTargets(ShortcutSystem::BUTTON_TYPE_DISPATCH) ==
          std::vector<Location>{{5, 6}, {90, 91}});
}

TEST_CASE("two camera movements at the same time both report their end") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    auto& flights = Worlds::Instance().Main.system<CameraScrollSystem>();
    int told = 0;
    for (int xi : {60, 100}) flights.StartScrollCamera(xi, 90, [&] { told++; });
    // The check runs before each update, so neither flight may report early. Both reports have to
    // come from the update that ends the loop, and the second start must not drop the callback of
    // the first.
    for (; flights.NeedsUpdate(0); flights.Update(0)) CHECK(told == 0);
    CHECK(told == 2);
}
