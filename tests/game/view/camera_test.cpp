#include "game/view/camera_system.h"

#include <cmath>
#include <set>

#include "app/touch.h"
#include "base/clock.h"
#include "game/common/save_keys.h"
#include "game/data/param.h"
#include "game/ecs/components/camera_component.h"
#include "game/ecs/components/map_component.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/quiet.h"
#include "game/view/shortcut_system.h"
#include "game/view/touch_kind.h"

using namespace game;

TEST_CASE("the view comes to a cell step by step, none longer than its speed") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    World& world = Worlds::Instance().Main;
    auto& flights = world.system<CameraScrollSystem>();
    GameForm& town = *AppData::Get().frmGame_;
    constexpr float kSpeed = 30;
    int steps = 0;
    for (Pos at{town.camX_, town.camY_}; !flights.ScrollCamera(100, 120, kSpeed); steps++) {
        REQUIRE(steps < 1000);
        float way = std::hypot(float(town.camX_ - at.x), float(town.camY_ - at.y));
        CHECK(way > 0);
        CHECK(way < 2 * kSpeed);  // the last one takes what is left on both sides
        at = {town.camX_, town.camY_};
    }
    CHECK(steps > 3);
    Pos cell = Coordinate::CellLocationToIsometric(100, 120, world.map().stepX, world.map().stepZ);
    CHECK(town.camX_ + town.GetGameWidth() / 2 == cell.x);
    CHECK(town.camY_ + town.GetGameHeight() / 2 == cell.y);
}

TEST_CASE("keys move the view on from where it is, whatever was touched last") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    GameForm& town = *AppData::Get().frmGame_;
    Pos before{town.camX_, town.camY_};
    town.OnTouchCamera({.type = TouchEvent::TYPE_DOWN, .x = 200, .y = 200});  // a button lies there
    Canvas& canvas = Canvas::GetInstance();
    canvas.KeyClick(KEY_RIGHT);
    canvas.DecideKeyState();
    town.MoveCursor();
    canvas.DecideKeyState();  // it is let go
    CHECK(town.camX_ > before.x);
    CHECK(town.camX_ < before.x + 10);
    CHECK(town.camY_ == before.y);
}

TEST_CASE("the keys to both sides turn the camera") {
    Realm realm;
    auto& system = realm.world.system<CameraSystem>();
    Canvas& canvas = Canvas::GetInstance();
    auto press = [&](int key, int times) {
        for (int i = 0; i < times; i++) {
            canvas.KeyClick(key);
            canvas.DecideKeyState();
            if (system.NeedsUpdate(0)) system.Update(0);
            canvas.DecideKeyState();  // it is let go
        }
        return realm.world.camera()->camera().angle;
    };
    CHECK(press(KEY_RIGHT, 1) == 50);
    CHECK(press(KEY_LEFT, 11) == 355);
    CHECK_FALSE(system.NeedsUpdate(1));  // once a frame, however often the world goes on
}

TEST_CASE("the button of the towns leads to each in turn") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    constexpr size_t kTowns = 3;
    while (world.system<TownSystem>().towns().size() < kTowns) Build(world, "Town hall");
    auto& strip = world.system<ShortcutSystem>();
    while (strip.isSliding()) strip.Update(0);
    auto button = std::make_shared<TouchComponent>();
    button->id = ID_BUTTON;
    button->value = 36 << 16 | ShortcutSystem::BUTTON_TYPE_TOWN;  // as the strip draws it
    std::set<const Entity*> seen;
    for (size_t i = 0; i < kTowns; i++) {
        world.Send(EventType::ButtonTouch,
                   TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = button}, nullptr);
        AppData::PopAllSubForms();
        seen.insert(world.system<TownSystem>().currentTown());
    }
    CHECK(seen.size() == kTowns);
}

TEST_CASE("the sword leads to a monster hole only while somebody is there to fight") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Param::SetValue(&Build(world, "Monster hole"), Param::Deposit, 1, true);
    auto& strip = world.system<ShortcutSystem>();
    for (auto [hour, targets] : {std::pair{12, 0}, {22, 1}}) {
        AppData::Saved(AppData::SAVEI_TIME) = hour * 3600;
        CHECK(strip.GetTargetsNum(ShortcutSystem::BUTTON_TYPE_DUNGEON) == targets);
    }
}

TEST_CASE("of two sights at once both are told when the view gets there") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    auto& flights = Worlds::Instance().Main.system<CameraScrollSystem>();
    int told = 0;
    for (int xi : {60, 100}) flights.StartScrollCamera(xi, 90, [&] { told++; });
    for (; flights.NeedsUpdate(0); flights.Update(0)) CHECK(told == 0);
    CHECK(told == 2);
}

TEST_CASE("the view flies to a fight at once, and to finds at a quiet moment, to all of them") {
    static int64_t now;
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    AppData::Saved(AppData::SAVEI_MONTH) = 1;  // on the first day nothing waits
    auto& flights = Worlds::Instance().Main.system<CameraScrollSystem>();
    int found = 0, fights = 0;
    auto fly = [&] {
        for (int i = 0; i < 500 && flights.NeedsUpdate(0); i++) flights.Update(0);
        AppData::Get().frmGame_->ChangeState(GameForm::STATE_MAIN);
    };
    Quiet::Break();
    for (int xi : {60, 100}) flights.StartScrollCamera(xi, 90, [&] { found++; });
    flights.StartScrollCamera(
        80, 90, [&] { fights++; }, CameraScrollSystem::FLAG_BOSS);
    fly();
    CHECK(fights == 1);
    CHECK(found == 0);
    now += 5 * 60'000;
    fly();
    CHECK(found == 2);
}
