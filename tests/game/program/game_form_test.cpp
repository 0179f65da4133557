/*
 * Runs the town's screen step by step and checks when it draws, speaks, waits and saves. A test
 * begins a realm, closes the forms in front of the town, changes data or the clock directly, and
 * lets the game go on with Wait before it looks at the result. UncoverTown is the common way back
 * to the town, and LeaveAndContinue ends a realm and loads it from its save. Tests that depend on
 * waiting times replace the clock with a variable of their own.
 */
#include "game/program/game_form.h"

#include "app/canvas.h"
#include "app/keypad.h"
#include "base/clock.h"
#include "game/combat/dispatch_system.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/script.h"
#include "game/debug/towns.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/ostrel_component.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/neighbours.h"
#include "game/fixture/new_realm.h"
#include "game/fixture/stage.h"
#include "game/program/game_save.h"
#include "game/program/save_recorder.h"
#include "game/progress/event_scripts.h"
#include "game/progress/my_billing.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/menus/peace_rate.h"
#include "game/screens/online/open.h"
#include "game/screens/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/town/open.h"
#include "game/view/draw_list.h"
#include "game/view/projection.h"
#include "game/view/quiet.h"
#include "graphics/offscreen.h"

using namespace game;

// A step can open the next form after the last one was closed. The loop therefore ends only when a
// step has passed and the top is still empty.
static void UncoverTown(Stage& stage) {
    while (stage.top()) {
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
}

// A new realm, with no other screen in front of the town
struct NewTown {
    Stage stage;

    // The first talk is open after the Wait, so UncoverTown would come too early without it.
    NewTown() {
        BeginRealm(stage);
        stage.Wait();
        UncoverTown(stage);
    }
};

// Ground and buildings are the largest part of the town's picture.
TEST_CASE_FIXTURE(NewTown, "the static part of the town is drawn again only on request") {
    int depth = 0;
    // The object is static, so it counts only if the static part is really painted. Each call goes
    // 10,000,000 deeper than the last, because the greatest depth of an earlier picture would
    // otherwise hide the new one. The value before is read after the insertion, which therefore
    // cannot be mistaken for painting.
    auto paintsGround = [&] {  // whether an object with the lowest depth is in the next picture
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
    // A request made while the offscreen is disabled must not be lost. It is carried out after the
    // offscreen is enabled again.
    town.UpdateStaticRender();
    CHECK_FALSE(paintsGround());
    town.EnableOffscreen();
    CHECK(paintsGround());
    // Rendering does not bring back a picture that was disposed of. The town has to be drawn
    // first.
    town.DisposeOffscreen();
    CHECK_FALSE(paintsGround());
    stage.Wait(1);  // draws the town, which creates another offscreen
    town.UpdateStaticRender();
    CHECK(paintsGround());
}

// This happens when the device corrects its clock by the network, or when the service sends its
// time.
TEST_CASE_FIXTURE(
    NewTown,
    "after a screen has turned to another town, the header is about the one before again") {
    World& world = Worlds::Instance().Main;
    auto& towns = world.system<TownSystem>();
    for (int town = 0; town < 2; town++) Build(world, "Town hall");
    Entity *here = towns.towns()[0], *there = towns.towns()[1];
    for (bool visits : {false, true}) {  // a screen can also lead to the other town
        towns.SetCurrentTown(here);
        stage.Open(CreateMenu());
        // Selecting a town lasts only while the screen is open, so the first round ends at the old
        // town. In the second round the town is also made the current one and stays after the
        // screen has closed.
        towns.SelectNextTown();
        if (visits) towns.SetCurrentTown(there);
        CHECK(towns.currentTown() == there);
        UncoverTown(stage);
        stage.Wait(2);
        CHECK(towns.currentTown() == (visits ? there : here));
    }
}

TEST_CASE("waiting times stay the same when the clock goes back during the game") {
    // The variable is static so that the functions of the clock can read it without a capture.
    static int64_t now;
    constexpr int64_t kHour = 3'600'000;
    Stage stage;
    now = AppData::GetTimeMillis();
    // The source is replaced before the realm begins, so the realm knows no other time.
    Clock::SetSource({[] { return now; }, [] { return now; }});
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    UncoverTown(stage);
    EggComponent& egg =
        Worlds::Instance().Main.CreateEntity().AddEgg({.hatchTimeMillis = now + 2 * kHour}).egg();
    // The jumps back by 9 and 30 hours must take the hatching time with them, and only the hour
    // forward counts as waiting. So 2 - 1 = 1 hour is left, although the clock ends 38 hours
    // before its start.
    for (int64_t hours : {-9, 1, -30}) {
        now += hours * kHour;
        // The game must notice each jump separately. Without a step in between it would see one
        // jump back, and the hour of waiting would be lost.
        stage.Wait();
        UncoverTown(stage);
    }
    CHECK(egg.hatchTimeMillis - now == kHour);
}

TEST_CASE_FIXTURE(NewTown, "an event waits until the scene before it has ended") {
    constexpr int kTheEnd = 168, kGoodMorning = 170;  // a quiet moment after the end
    AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
    int64_t coins = AppData::GetCoin();
    AppData::ExecEvent(kTheEnd);
    stage.Wait(5);  // the scene begins
    // The hour for the morning event comes while the scene is still running.
    AppData::Saved(AppData::SAVEI_TIME) = 7 * 3600;
    for (int i = 0; i < 300 && !Data::eventData.Get(kGoodMorning).isExecuted(); i++) {
        stage.Press(KEY_SELECT);
        stage.Wait(5);
    }
    CHECK(Data::eventData.Get(kGoodMorning).isExecuted());
    // The coins are given at the end of the scene. If they are there once the morning event has
    // run, the scene was not cut short.
    CHECK(AppData::GetCoin() == coins + 300);  // the last present of the scene
}

TEST_CASE("a new store is explained before the next small talk") {
    constexpr int kFirstDays = 177;  // a delay, then small talk
    static int64_t now;
    Stage stage;
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    stage.Wait();
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    for (int i = 0; i < 30; i++) {  // on the first day nothing waits
        stage.Wait(20);
        stage.Press(KEY_SELECT);
    }
    REQUIRE_FALSE(stage.top());
    // Leaves the first month behind, in which the beginning of the realm has its own talks.
    AppData::Saved(AppData::SAVEI_MONTH) = 1;
    Quiet::Break();
    Build(world, "Hay store");
    // The small talk is put into the queue directly, at a line of its script, so that it competes
    // with the talk about the new store.
    AppData::Get().delayEvents_.push_back(
        {.script_ = Data::eventData.Get(kFirstDays).execScript, .line_ = 1});
    // Five minutes make the delayed talk due. The loop then adds 50 ms a step, as the clock does
    // not move by itself.
    now += 5 * 60'000;
    for (int i = 0; i < 200 && !stage.Shows("Wren"); i++) {
        now += 50;
        stage.Wait(1);
    }
    stage.Wait(40);  // until all letters are there
    // Both talks could begin with the same speaker, so the words decide which one came first.
    CHECK(stage.Shows("A hay store!"));
}

TEST_CASE_FIXTURE(NewTown,
                  "a new inn gets its first beds at once, without a pause before the talk") {
    World& world = Worlds::Instance().Main;
    BuildTown(world, "village");  // with an inn
    AppData::Saved(AppData::SAVEI_MONTH) = 1;
    const MapChipData& bed = ChipCalled("Inn bed");
    // The loop stops as soon as the bed is found, so its stock must have been filled by then.
    for (int i = 0; i < 100 && !bed.isFound(); i++) {
        Quiet::Break();
        stage.Wait(5);
        stage.Press(KEY_SELECT);
    }
    CHECK(bed.facilityData().stock() == 2);
}

TEST_CASE_FIXTURE(NewTown, "the painter comes as soon as the snowman stands") {
    constexpr int kTwoFriends = 234;
    World& world = Worlds::Instance().Main;
    BuildTown(world, "village");
    AppData::Saved(AppData::SAVEI_MONTH) = 1;
    // The event counts as run without its scene, so the snowman is all that is still needed.
    Data::eventData.Get(kTwoFriends).AddExeCount(1);
    Build(world, "Painter's snowman");
    const JobData* painter =
        Data::jobData.First([](const JobData& job) { return job.name == "Painter"; });
    // The pointer is used in the loop below, so the test must stop here if no job has this name.
    REQUIRE(painter);
    for (int i = 0; i < 200 && !painter->isFound(); i++) {
        Quiet::Break();
        stage.Wait(5);
        stage.Press(KEY_SELECT);
    }
    CHECK(painter->isFound());
}

TEST_CASE("one talk can follow other windows, the next one waits") {
    constexpr int kFirstDays = 177;  // two talks after delays
    static int64_t now;
    Stage stage;
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    for (int i = 0; i < 30; i++) {  // the first talks
        stage.Wait(20);
        stage.Press(KEY_SELECT);
    }
    REQUIRE_FALSE(stage.top());
    AppData::Saved(AppData::SAVEI_MONTH) = 1;
    // Two talks from the same script are queued together, so both want to be told at the first
    // chance.
    for (int line : {1, 3})
        AppData::Get().delayEvents_.push_back(
            {.script_ = Data::eventData.Get(kFirstDays).execScript, .line_ = line});
    // Waits up to 200 steps for the text. The clock stands still meanwhile, so steps alone cannot
    // make a pause end.
    auto isTold = [&](const char* text) {
        for (int i = 0; i < 200 && !stage.Shows(text); i++) stage.Wait(1);
        return stage.Shows(text);
    };
    Quiet::Break();
    CHECK(isTold("Another parcel"));
    UncoverTown(stage);
    // One talk has been told, and from here on another break is not enough. The second talk stays
    // away until the clock has gone on by five minutes.
    Quiet::Present();
    Quiet::Break();
    CHECK_FALSE(isTold("A gull has"));
    now += 5 * 60'000;
    CHECK(isTold("A gull has"));

    // When a hall falls, a talk that is due in the same update waits, too.
    UncoverTown(stage);
    now += 5 * 60'000;
    Quiet::BeginUpdate();
    REQUIRE(Quiet::IsMomentForTalk());
    // The moment must be gone at once, within the same update, and the end of the update must not
    // give it back.
    Quiet::BeAlone();
    CHECK_FALSE(Quiet::IsMomentForTalk());
    Quiet::EndUpdate(true);
    CHECK_FALSE(Quiet::IsMomentForTalk());
}

TEST_CASE_FIXTURE(
    NewTown, "the celebration of the last victory comes later if the game was closed before it") {
    // This is the state of a save made after the last victory and before the celebration.
    Worlds::Instance().Main.ostrelEntity()->ostrel().peaceRate = kPeaceEverywhere;
    AppData::Saved(AppData::SAVEI_ENDING) = 1;
    for (int i = 0; i < 100 && !stage.Shows("is at peace!"); i++) stage.Wait(10);
    REQUIRE(stage.Shows("is at peace!"));
    stage.Press(KEY_SELECT);
    // The celebration asks a question, and the answer lets it go on.
    stage.Tap("Yes");
    UncoverTown(stage);
    stage.Wait(100);
    CHECK_FALSE(stage.Shows("at peace"));  // only once
}

// The save is written after the forms were left, so an interrupted talk must be found in the data
// and not on the screen. If saving failed, an older save would be loaded and the test would prove
// nothing, so that is required.
static void LeaveAndContinue(Stage& stage) {
    stage.Leave();
    REQUIRE(SaveRecorder::SaveGame());
    EnterRealm([] { AppData::LoadGame(); });
    stage.Wait(20);
}

TEST_CASE("a talk is heard again if the game was left during it") {
    constexpr int kTheEnd = 168;
    Stage stage;
    BeginRealm(stage);
    stage.Wait();
    // The test runs from the top again for each of these parts, so each one has a realm of its
    // own.
    SUBCASE("the first one") {
        constexpr const char* kWelcome = "Welcome ashore";
        REQUIRE(stage.Shows(kWelcome));
        LeaveAndContinue(stage);
        CHECK(stage.Shows(kWelcome));
    }
    SUBCASE("a later one") {
        UncoverTown(stage);
        stage.Wait(20);  // the realm begins
        UncoverTown(stage);
        AppData::ExecEvent(kTheEnd);
        constexpr const char* kFirstPage = "every night";
        // Goes on one step at a time in order to leave the game while the first page is still
        // shown.
        for (int i = 0; i < 100 && !stage.Shows(kFirstPage); i++) stage.Wait(1);
        REQUIRE(stage.Shows(kFirstPage));
        LeaveAndContinue(stage);
        CHECK(stage.Shows(kFirstPage));
        // The counterpart: a talk that was closed must not come back after another save.
        UncoverTown(stage);
        LeaveAndContinue(stage);
        CHECK_FALSE(stage.Shows(kFirstPage));
    }
}

TEST_CASE_FIXTURE(NewTown, "a talk that is heard again contains the same names and numbers") {
    constexpr int kSomebodysNap = 345;
    // Sets a number and a word and then starts a talk that contains both.
    AppData::ExecuteScript(
        Ints2{{Script::Variable, 0, 9}, {Script::String, 0, 1}, {Script::Talk, kSomebodysNap}});
    stage.Wait();
    stage.Leave();
    REQUIRE(SaveRecorder::SaveGame());
    // Emptying the tables makes sure that the number and the word can come only from the save.
    AppData::VariableTagReplacementTable = {};
    AppData::StringTagReplacementTable = {};
    EnterRealm([] { AppData::LoadGame(); });
    stage.Wait(20);
    for (int i = 0; i < 20 && !stage.Shows("It was"); i++) stage.Press(KEY_SELECT);
    stage.Wait(100);  // the words appear one by one
    CHECK(stage.Shows("the sheep"));
    CHECK(stage.Shows("9 out of ten"));
}

TEST_CASE_FIXTURE(
    NewTown,
    "deliveries wait until the player has finished editing the town, or until a scene ends") {
    GameForm& town = *AppData::Get().frmGame_;
    // The first round holds the delivery back by an edit mode, the second one by an event that is
    // still waiting.
    for (bool edits : {true, false}) {
        MyBilling::GetInstance().AddApplyTask({.gift_ = "dia_5"}, true);
        if (edits)
            town.ChangeState(GameForm::STATE_DESTRUCT);
        else
            AppData::Get().delayEvents_ = {{.wait_ = 10}};
        stage.Open(CreateMenu());  // the player returns to the town from another screen
        AppData::PopAllSubForms();
        // Closing the menu returns the player to the town, where the notice would open if nothing
        // held it back.
        stage.Wait(2);
        CHECK_FALSE(stage.top());
        town.ChangeState(GameForm::STATE_MAIN);
        // After editing, two steps are enough. In the second round the delayed event has to pass
        // first, so more steps are given.
        stage.Wait(edits ? 2 : 20);
        REQUIRE(stage.top());
        CHECK(stage.top()->type_ == TYPE_DELIVERY_NOTICE);
        UncoverTown(stage);
    }
}

TEST_CASE_FIXTURE(NewTown, "goods that wait for the choice of a town are in the save") {
    stage.Open(CreateItemAddToTownSelect(&Data::itemData.Get(20), 3));
    // Saved while the choice is still open, because nobody has received the goods yet.
    REQUIRE(SaveRecorder::SaveGame());
    stage.Leave();
    EnterRealm([] { AppData::LoadGame(); });
    // The open choice is stored as a gift named after item and amount: item 20, three times, gives
    // item20_3.
    CHECK(MyBilling::GetInstance().SearchApplyTask({.gift_ = "item20_3"}) == 0);
}

TEST_CASE("thanks and attacks by others wait until the player has finished editing the town") {
    Stage stage;
    Neighbours online;
    Jobs::SetImmediate(true);
    BeginRealm(stage);
    stage.Wait();
    UncoverTown(stage);
    Identity odo = online.others.Join("Odo");
    int self = MorvoService::GetInstance().GetFriendIdInt();
    // Odo leaves two pieces of news at the service: a higher v3 in the player's row, and an arena
    // log that names the player as the opponent.
    online.others.Set(odo, self, "v3=v3+1");
    online.others.Code(odo,
                       "arena_log.php?mode=add" + MakeQuery("friendid", odo.friendId) +
                           MakeQuery("vs_friendid", self) +
                           "&key=0&info=cn&result=1&my_score=1&vs_score=0",
                       Bytes());
    GameForm& town = *AppData::Get().frmGame_;
    town.ChangeState(GameForm::STATE_DESTRUCT);
    // Both are fetched during the edit mode, so the news is known but must not open a form yet.
    CheckCreateFriendPresent();
    Worlds::Instance().Main.system<PvPBattleSystem>().UpdateServerMatchLog();
    stage.Wait(2);
    CHECK_FALSE(stage.top());
    town.ChangeState(GameForm::STATE_MAIN);
    stage.Wait(2);
    // The two forms can lie one above the other, so they are looked up by type and not at the top.
    for (int news : {TYPE_FRIEND_PRESENT, TYPE_ARENA_RESULT_POINT})
        CHECK(FormManager::GetInstance().GetSubForm(news));
    Jobs::SetImmediate(false);
}

// The realm stands still during a fight, and the viewer is the fight.
TEST_CASE("the town can be drawn behind a fight, also in a window of another size") {
    Stage stage;
    BeginRealm(stage);
    stage.Wait();
    World& realm = Worlds::Instance().Main;
    realm.Active = false;
    AppData::SetViewer(stage.top());
    AppData::ClearZSortObjects();
    // Without the old pictures the town has to be painted anew. The depths were cleared just
    // before, so a value above 0 comes from this painting.
    Offscreen::DisposeAll();
    Offscreen::RenderAll();
    CHECK(AppData::GetMaxDepthLayer() > 0);
    // The drawing must leave the realm stopped and the fight as the viewer, or the fight could not
    // go on as before.
    CHECK_FALSE(realm.Active);
    CHECK(AppData::Viewer() == stage.top());
    AppData::SetViewer(nullptr);
    realm.Active = true;
}

TEST_CASE_FIXTURE(NewTown,
                  "in an edit mode an arrow key moves the touched point, and the view stays") {
    GameForm& town = *AppData::Get().frmGame_;
    town.ChangeState(GameForm::STATE_DESTRUCT);
    // Handles one key press without the rest of a step: the key is clicked, the state of the keys
    // is decided, and the cursor moves by it.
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
    // The point is only 5 away from the left edge, so one step takes it out of the view. In this
    // case the camera has to follow.
    town.PointAt({view.x + 5, left.y});
    CHECK(press(KEY_LEFT).x < view.x + 5);
    CHECK(town.camX_ < view.x);  // otherwise the cursor would be outside the view
}

TEST_CASE_FIXTURE(NewTown, "the first touch in an edit mode points, and the second one chooses") {
    GameForm& town = *AppData::Get().frmGame_;
    town.ChangeState(GameForm::STATE_DESTRUCT);
    stage.Wait(2);
    World& world = Worlds::Instance().Main;
    for (bool chooses : {false, true}) {  // what is in the middle of the view was not touched yet
        world.Send(EventType::CameraTouchDown, GameForm::GetCursor());
        // Touching down sets the flag in both rounds. The click after it clears the flag at the
        // first touch and keeps it at the second one.
        CHECK(town.touchBuildDrag_);
        world.Send(EventType::CameraTouchClick, GameForm::GetCursor());
        CHECK(town.touchBuildDrag_ == chooses);
    }
}

TEST_CASE_FIXTURE(NewTown,
                  "what is to be removed stays chosen while the player scrolls and zooms") {
    GameForm& town = *AppData::Get().frmGame_;
    town.ChangeState(GameForm::STATE_DESTRUCT);
    Pos view{town.camX_, town.camY_}, chosen{view.x + 30, view.y + 60};
    town.PointAt(chosen);
    town.OnTouchCamera({.type = TouchEvent::TYPE_DOWN, .x = 200, .y = 200});
    // The finger goes 40 to the left, so the view goes to the right. The cursor is a place in the
    // town and must not follow.
    town.OnTouchCamera({.type = TouchEvent::TYPE_GRID_DRAG, .x = 160, .y = 200, .dx = -40});
    CHECK(town.camX_ > view.x);
    CHECK(GameForm::GetCursor() == chosen);
    town.SetScale(80);
    CHECK(GameForm::GetCursor() == chosen);
}

TEST_CASE_FIXTURE(NewTown, "the buttons of explorers are not in the way of an edit mode") {
    GameForm& town = *AppData::Get().frmGame_;
    auto& explorers = Worlds::Instance().Main.system<DispatchSystem>();
    // If the buttons were not drawn in the normal state, the checks below would prove nothing.
    CHECK(explorers.NeedsDrawDynamic());
    for (int mode : {GameForm::STATE_BUILD, GameForm::STATE_DESTRUCT, GameForm::STATE_REPLACE,
                     GameForm::STATE_LAND_PLACE}) {
        CAPTURE(mode);
        town.ChangeState(mode);
        CHECK_FALSE(explorers.NeedsDrawDynamic());
        // Each mode is entered from the normal state and not from the mode before it.
        town.ChangeState(GameForm::STATE_MAIN);
    }
}

// So a button can be pressed again and again to go from one town to the next.
TEST_CASE_FIXTURE(NewTown,
                  "after a flight the town answers at once, after other screens it waits") {
    for (bool flies : {true, false}) {
        CAPTURE(flies);
        AppData::Push(flies ? CreateCameraMove(500, 3000) : CreateMenu());
        stage.Wait(5);
        AppData::PopAllSubForms();
        stage.Wait(2);
        // The camera's component is the sign that the town takes touches. Two steps after a flight
        // it is there, and after a menu it is not there yet.
        CHECK(bool(GameView::GetInstance().GetComponentId(ID_CAMERA)) == flies);
    }
}
