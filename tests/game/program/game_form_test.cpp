#include "game/program/game_form.h"

#include "app/canvas.h"
#include "app/keypad.h"
#include "base/clock.h"
#include "game/ecs/components/egg_component.h"
#include "game/fixture/stage.h"
#include "game/progress/my_billing.h"
#include "game/screens/menus/open.h"
#include "game/screens/screen_types.h"
#include "game/view/draw_list.h"
#include "game/view/projection.h"
#include "graphics/offscreen.h"

using namespace game;

static void UncoverTown(Stage& stage) {
    while (stage.top()) {
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
}

// Ground and buildings are most of what a town's picture consists of.
TEST_CASE("the still part of the town is painted anew when somebody asks for it, and else kept") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    UncoverTown(stage);
    int depth = 0;
    auto paintsGround = [&] {  // whether a thing before all others is in the next picture
        depth += 10'000'000;
        AppData::InsertZSortObject({.res = AppData::RSRES_COM, .seb = 0, .depth = depth},
                                   AppData::ZSOP_TYPE_STATIC);
        int before = AppData::GetMaxDepthLayer();
        Offscreen::RenderAll();
        return AppData::GetMaxDepthLayer() > before;
    };
    CHECK_FALSE(paintsGround());
    AppData::Get().frmGame_->UpdateStaticRender();
    CHECK(paintsGround());
    stage.Wait(1);
    CHECK_FALSE(paintsGround());

    GameForm& town = *AppData::Get().frmGame_;
    town.DisableOffscreen();
    town.UpdateStaticRender();
    CHECK_FALSE(paintsGround());
    town.EnableOffscreen();
    CHECK(paintsGround());
    town.DisposeOffscreen();
    CHECK_FALSE(paintsGround());
    stage.Wait(1);  // draws the town, which makes another one
    town.UpdateStaticRender();
    CHECK(paintsGround());
}

// As when the machine finds the network's time, or the service tells its own.
TEST_CASE("waits keep what was left of them when the clock goes back while one plays") {
    static int64_t now;
    constexpr int64_t kHour = 3'600'000;
    Stage stage;
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    UncoverTown(stage);
    EggComponent& egg =
        Worlds::Instance().Main.CreateEntity().AddEgg({.hatchTimeMillis = now + 2 * kHour}).egg();
    for (int64_t hours : {-9, 1, -30}) {
        now += hours * kHour;
        stage.Wait();
        UncoverTown(stage);
    }
    CHECK(egg.hatchTimeMillis - now == kHour);
}

TEST_CASE("the post waits until whoever places something has his hands free") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    UncoverTown(stage);
    GameForm& town = *AppData::Get().frmGame_;
    MyBilling::GetInstance().AddApplyTask({.gift_ = "dia_5"}, true);
    town.ChangeState(GameForm::STATE_DESTRUCT);
    stage.Open(CreateMenu());  // after a screen somebody comes back to the town
    AppData::PopAllSubForms();
    stage.Wait(2);
    CHECK_FALSE(stage.top());
    town.ChangeState(GameForm::STATE_MAIN);
    stage.Wait(2);
    REQUIRE(stage.top());
    CHECK(stage.top()->type_ == TYPE_DELIVERY_NOTICE);
}

// In a fight the realm stands still, and the fight is what is looked at.
TEST_CASE("behind a fight the town is there in another window, too") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    REQUIRE(stage.top());
    World& realm = Worlds::Instance().Main;
    realm.Active = false;
    AppData::SetViewer(stage.top());
    AppData::ClearZSortObjects();
    Offscreen::DisposeAll();
    Offscreen::RenderAll();
    CHECK(AppData::GetMaxDepthLayer() > 0);
    CHECK_FALSE(realm.Active);
    CHECK(AppData::Viewer() == stage.top());
    AppData::SetViewer(nullptr);
    realm.Active = true;
}

TEST_CASE("in an edit mode an arrow key moves on what the finger has left, and the view stays") {
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    UncoverTown(stage);
    GameForm& town = *AppData::Get().frmGame_;
    town.ChangeState(GameForm::STATE_DESTRUCT);
    auto press = [&](int key) {
        Canvas::GetInstance().KeyClick(key);
        Canvas::GetInstance().DecideKeyState();
        town.MoveCursor();
        return GameForm::GetCursor();
    };
    Pos view{town.camX_, town.camY_}, left{view.x + 50, view.y + 100};
    town.PointAt(left);
    Pos moved = press(KEY_RIGHT);
    CHECK(moved.x > left.x);
    CHECK(moved.y == left.y);
    CHECK(Pos{town.camX_, town.camY_} == view);
    town.PointAt({view.x + 5, left.y});
    CHECK(press(KEY_LEFT).x < view.x + 5);
    CHECK(town.camX_ < view.x);  // it would get out of sight
}
