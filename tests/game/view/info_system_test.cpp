/*
 * Drives InfoSystem by hand: a bar is made by one of the Create methods, handed to AddPopupBar and
 * then moved by Update until it stands, waits or leaves. Bars are counted from the bottom, so
 * index 0 is the lowest one. Other tests send touches through the world or push a Painter form, to
 * see how bars share the screen and the touches with buttons, people and balloons.
 */
#include "game/view/info_system.h"

#include <doctest/doctest.h>

#include <string>

#include "app/canvas.h"
#include "app/surface_manager_base.h"
#include "game/ai/character_factories.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/mission_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/facility_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/new_realm.h"
#include "game/fixture/stage.h"
#include "game/map/construction_system.h"
#include "game/view/button_ids.h"
#include "game/view/entity_bars.h"
#include "game/view/projection.h"
#include "game/view/touch_kind.h"

using namespace game;
using namespace game::popupBar;

namespace {

// Bars that are added one after the other, and the bars that are visible 20 updates after the last
// one: from the bottom up, each with the height of its top above the bottom of the stack.
struct Row {
    const char* name;
    const char* come;  // r, R: info of two people; f: of a building; p, q: messages; m: the mission
    const char* stand;
};
// A message is 24 high, a person or building 38 and a mission 26, and the heights add up from the
// bottom. For "prm" the mission ends at 26, the person at 26 + 38 = 64 and the message at 64 + 24
// = 88, although the message came first.
constexpr Row kRows[] = {
    {"one stands on the ground", "r", "r38"},
    {"the same again does not come twice", "rr", "r38"},
    {"another of its kind takes its place", "rR", "R38"},
    {"one that is on its way down comes up again", "rRr", "r38"},
    {"a building takes the place of a person", "rf", "f38"},
    {"messages stack in their order", "pq", "p24 q48"},
    {"the same message comes twice", "pp", "p24 p48"},
    {"a fourth message waits", "ppqq", "p24 p48 q72"},
    {"a third message waits above a person", "ppqr", "r38 p62 p86"},
    {"what matters more stands lower", "prm", "m26 r64 p88"},
    {"what it pushes up stays in order", "pqf", "f38 p62 q86"},
    {"one that is gone goes down", "rpx", "p24"},
};

// The bars before a large balloon
struct Painter final : MyFormBase {
    static constexpr int kBalloon = 5;
    explicit Painter(InfoSystem& bars) : MyFormBase(AppData::FORMID_SUB), bars(bars) {}
    void Draw(Graphics& g) override {
        GameView::AddTouch(g, ID_BUTTON, 0, 0, 240, 320, kBalloon,
                           TouchOption().Margin(0, 0, 5, 5));
        // The bars come after the balloon, which fills the whole screen, so that a touch on both
        // finds the bar.
        bars.Draw(g);
    }
    InfoSystem& bars;
};

}  // namespace

TEST_CASE("information bars are stacked, replaced and removed") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    for (const Row& row : kRows) {
        CAPTURE(row.name);
        // The rows share one world and one system, so each row begins with a fresh start of the
        // system.
        bars.Init(world);
        Entity* people[] = {&world.CreateEntity(), &world.CreateEntity()};
        Entity& building = world.CreateEntity();
        for (char bar : std::string_view(row.come)) {
            switch (bar) {
                case 'r':
                case 'R':
                    // The comparison gives index 0 for r and 1 for R.
                    bars.AddPopupBar(bars.CreateResidentInfo(people[bar == 'R']));
                    break;
                case 'f':
                    bars.AddPopupBar(bars.CreateFacilityInfo(&building));
                    break;
                case 'm':
                    bars.AddPopupBar(bars.CreateMissionBar("m"));
                    break;
                case 'x':
                    // Only the person goes; the bar has to notice this by itself in the updates
                    // that follow.
                    people[0]->Destroy();
                    break;
                default:
                    bars.AddPopupBar(bars.CreatePopup(std::string(1, bar)));
            }
            // One update after each letter means that an earlier bar has already begun to move
            // when the next one comes. In "rRr" the first person is thus on the way down when she
            // is asked for again.
            bars.Update(0);
        }
        // Long enough for the bars to reach their places, and far shorter than the 117 updates
        // that a person's bar lasts.
        for (int i = 0; i < 20; i++) bars.Update(0);

        std::string stand;
        for (int i = 0; PopupBar* bar = bars.GetPopupBar(i); i++) {
            if (bar->frame == 0) continue;  // it waits
            char name = '?';
            // A bar does not tell whom it is about, so it is compared with new bars that are made
            // for this purpose and not added. Two equal messages both give p, as in "p24 p48".
            if (bar->Equals(*bars.CreateResidentInfo(people[0]))) name = 'r';
            if (bar->Equals(*bars.CreateResidentInfo(people[1]))) name = 'R';
            if (bar->Equals(*bars.CreateFacilityInfo(&building))) name = 'f';
            if (bar->Equals(*bars.CreatePopup("p"))) name = 'p';
            if (bar->Equals(*bars.CreatePopup("q"))) name = 'q';
            if (bar->kind.type == PopupBarIds::TypeMission) name = 'm';
            if (!stand.empty()) stand += ' ';
            // The bottom edge of the lowest bar is the zero line. The first number is therefore
            // the height of that bar itself, and a message above a person gives 38 + 24 = 62.
            int foot = bars.GetPopupBar(0)->y + bars.GetPopupBar(0)->kind.height;
            stand += name + std::to_string(foot - bar->y);
        }
        CHECK(stand == row.stand);
    }
}

TEST_CASE("the bars are at the bottom of the screen, and the buttons of the town are above them") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    constexpr int kEdge = 320, kBar = 38;
    // Without bars the top of the stack is the bottom of the screen.
    CHECK(bars.GetTopY() == kEdge);
    int lowest = 0;
    for (int person = 0; person < 2; person++) {  // the second person replaces the first one
        bars.AddPopupBar(bars.CreateResidentInfo(&world.CreateEntity()));
        for (int i = 0; i < 20; i++) {
            // Larger values are lower on the screen. The first person is left out because her bar
            // rises from the edge itself; the second one comes when the stack already stands at
            // 320 - 38 = 282.
            if (person) lowest = std::max(lowest, bars.GetTopY());
            bars.Update(0);
        }
        CHECK(bars.GetTopY() == kEdge - kBar);
    }
    // 38 / 3 is 12, so the top must stay above 308 while one bar replaces the other.
    CHECK(lowest < kEdge - kBar / 3);  // meanwhile the buttons stay above the bottom
}

TEST_CASE("a button that a bar has lifted leaves the place of a touch on the land to the land") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    bars.AddPopupBar(bars.CreatePopup("Ada grows"));
    for (int i = 0; i < 20; i++) bars.Update(0);
    // The touch at 100, 210 lies inside this button, which spans 90 to 112 and 200 to 222.
    constexpr Rect kButton{90, 200, 22, 22};
    auto answers = [&](int pressed, int released) {  // the button, after this touch on its place
        using E = TouchEvent;
        // One touch is a press and a release, and each carries a region of its own. The two ids
        // can differ, as if the view had changed under the finger.
        for (auto [type, id] : {std::pair(E::TYPE_DOWN, pressed), {E::TYPE_CLICK, released}}) {
            auto region = std::make_shared<TouchComponent>();
            region->id = id;
            world.Send(EventType::TouchEvent,
                       E{.type = type, .component = region, .x = 100, .y = 210});
        }
        // A lifted button that must leave the touch to the land gets the cancel flag, so the
        // answer is true when the flag is absent.
        return !bars.LiftedTouch({}, kButton).Check(TouchOption::FLAG_CANCEL_COMPONENT);
    };
    CHECK(answers(ID_BUTTON, ID_CAMERA));  // the view flew away, and the button was gone
    // The touch began and ended on the land, so a button that has since moved to this place must
    // not take it.
    CHECK_FALSE(answers(ID_CAMERA, ID_CAMERA));
}

TEST_CASE("a bar is shown for its time, and then its number is free again") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    Entity& somebody = world.CreateEntity();
    bars.AddPopupBar(bars.CreateResidentInfo(&somebody));
    int up = 0, shown = 0;
    // Runs until the system has dropped the bar, so shown is the number of updates in its life.
    for (; PopupBar* bar = bars.GetPopupBar(0); shown++) {
        // The first bar holds number 0 while it exists, so another bar for the same person gets 1.
        CHECK(bars.CreateResidentInfo(&somebody)->id == 1);
        bars.Update(0);
        // The last update removes the bar, so the list is asked again before bar is read. An
        // offset of minus its height means that the bar is fully up.
        up += bars.GetPopupBar(0) && bar->offsetY() == -bar->kind.height;
    }
    CHECK(shown == 117);
    // At most 17 of the 117 updates are left for the way up and down.
    CHECK(up >= 100);
    CHECK(bars.CreateResidentInfo(&somebody)->id == 0);
}

TEST_CASE("the button for the staff of a building stays above the bars") {
    Stage stage;
    BeginRealm(stage);
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    Location at = At(Build(world, "Watchtower"));
    world.system<ConstructionSystem>().CompleteAll();
    // The count is of steps in a row without a form on top. A form that opens starts it again,
    // because closing one message can bring the next.
    for (int quiet = 0; quiet < 30; quiet++) {  // closes all messages of the town
        if (stage.top()) quiet = 0;
        AppData::PopAllSubForms();
        stage.Wait(1);
    }
    GameForm& form = *AppData::Get().frmGame_;
    const MapComponent& map = world.map();
    Pos foot = Coordinate::CellLocationToIsometric(at.x, at.y, map.stepX, map.stepZ);
    form.SetCursor(foot.x, foot.y - form.GetGameHeight() / 2 + 40);  // at the lower edge
    stage.Wait(1);
    world.Send(EventType::CameraTouchClick, {foot.x, foot.y - 10});
    stage.Wait(20);
    int buttons = 0;
    for (const Entity& e : world.GetSubSet(ComponentType::Button)) {
        // The value joins the general button bit with the id of the button, so both must match.
        if (e.button().value != (VALUE_BUTTON | ButtonIds::Assign)) continue;
        int top = int(e.position().y) + e.button().offsetY;
        // The scale is a percentage: at 50, a top of 200 becomes 100 in the units of GetTopY. The
        // button must clear the stack by more than 50.
        CHECK(top * form.GetScale() / 100 < world.system<InfoSystem>().GetTopY() - 50);
        buttons++;
    }
    // Without this count the loop would also pass if no such button had been found.
    CHECK(buttons == 1);
}

TEST_CASE("a tap on a person does not count for the house behind her") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    Entity& hall = Build(world, "Town hall");
    Entity& tower = Build(world, "Watchtower");
    Entity& town = *hall.facility().belongTown;
    town.parameter()[Param::Rank].Store(3);
    REQUIRE(FacilitySystem::CanLevelUp(&tower));
    Entity& ann = *world.CreateHuman(
        {.job = 1, .at = Location{tower.cell().xi + 1, tower.cell().yi + 1}, .level = 1});
    ann.AddResident({.town = &town});
    // The point is taken while Ann exists and used again after she is gone, so both rounds tap the
    // same place.
    Pos feet = AppData::ToScreenPos(&ann, false);
    AppData::PopAllSubForms();
    stage.Wait();
    // Two taps 20 above the feet, each followed by two steps. Both rounds use it, so the presence
    // of Ann is the only difference between them.
    auto tapTwice = [&] {
        for (int i = 0; i < 2; i++) {
            world.Send(EventType::CameraTouchClick, {feet.x, feet.y - 20});
            stage.Wait(2);
        }
    };
    tapTwice();
    CHECK(!stage.top());
    CHECK(world.system<InfoSystem>().SearchPopupBarTypeOf(PopupBarIds::TypeResidentInfo));
    ann.Destroy();
    tapTwice();
    // The same taps now reach the tower, which opens a form. This shows that the first round was
    // kept from it by Ann and not by a wrong point.
    CHECK(stage.top());
}

TEST_CASE("a bar is visible only after it has got its place") {
    Stage stage;
    auto& bars = Worlds::Instance().Main.system<InfoSystem>();
    FormManager::GetInstance().Push(std::make_shared<Painter>(bars));
    bars.AddPopupBar(bars.CreateAssistCommentBar("well"));  // like a later system
    // The Painter draws in this step, before any of the direct updates below has moved the new
    // bar.
    stage.Wait(1);
    CHECK_FALSE(stage.Shows("well"));
    for (int i = 0; i < 10; i++) bars.Update(0);
    stage.Wait(1);
    CHECK(stage.Shows("well"));
}

TEST_CASE("a tap on a bar is not for a balloon behind it") {
    Stage stage;
    auto& bars = Worlds::Instance().Main.system<InfoSystem>();
    MissionData& errand = *Data::missionData.begin();
    errand.StartMission();
    AppData::Saved(AppData::SAVEI_CHALLENGE_MISSION_ID) = errand.id;
    FormManager::GetInstance().Push(std::make_shared<Painter>(bars));
    bars.AddPopupBar(bars.CreateMissionBar(""));
    bars.AddPopupBar(bars.CreateAssistCommentBar("well"));
    for (int i = 0; i < 20; i++) bars.Update(0);
    stage.Wait(1);
    // The region that is found is read at once, so a tested point must lie on some region; the
    // balloon covers the screen and ensures this.
    auto touched = [](float x, float y) {
        return Canvas::GetInstance().GetSurfaceManager()->FindTouched(x, y)->value;
    };
    CHECK(touched(120, 200) == Painter::kBalloon);
    // The mission bar is 26 high and covers 294 to 320, so 303 and 310 fall on it and 270 on the
    // bar above. Value 0 comes from a bar, not from the balloon.
    CHECK(touched(120, 270) == 0);
    CHECK(touched(100, 310) == 0);
    CHECK(touched(230, 303) == VALUE_MISSION_CANCEL_BUTTON);
}

TEST_CASE("a pause removes bars that the player has opened, but no messages") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    auto& bars = world.system<InfoSystem>();
    bars.AddPopupBar(bars.CreateResidentInfo(&world.CreateEntity()));
    bars.AddPopupBar(bars.CreatePopup("told"));
    bars.OnPause();
    // Gives the bar of the person time to go down, while the message has not yet used up its own.
    for (int i = 0; i < 10; i++) bars.Update(0);
    REQUIRE(bars.GetPopupBar(0));
    CHECK(bars.GetPopupBar(0)->kind.type == PopupBarIds::TypePopup);
    CHECK(!bars.GetPopupBar(1));
}

TEST_CASE("the assistant never hides a part of a message") {
    Stage stage;
    Graphics g;
    auto& bars = Worlds::Instance().Main.system<InfoSystem>();
    // The texts must end left of the assistant at 220 and within the upper 22 of the 24 units of a
    // message bar.
    constexpr float kAssistant = 220, kFoot = 22;
    struct {
        const char *message, *end;
    } cases[] = {{"<0>はモンスター牧場に向かった", "farm"},
                 {"冒険者 <0>さん 滞在を終え帰国", "home"},
                 {"<0> 修理できる大工がいません", "repairs"},
                 {"<0> 宝箱を開ける書生がいません", "chests"}};
    for (const auto& c : cases) {
        // The Japanese text is the key, and the long name fills the gap <0> to make the message as
        // wide as it may get. The ends in the table belong to the English text that comes back.
        auto bar = bars.CreatePopup(AppData::LT(c.message, "Furious driftwood troll"));
        for (int i = 0; i < 80; i++) {
            bar->Update();
            stage.Wait(1);
        }
        // The bar is outside the system and gets no place from it. At 0 the bottom of a text can
        // be compared directly with kFoot.
        bar->y = 0;
        g.BeginPaint(240, 320);
        bar->Draw(g);
        g.EndPaint();
        std::string said;
        for (const auto& line : Graphics::GetDrawnTexts()) {
            CAPTURE(line.text);
            CHECK(line.area.right <= kAssistant);
            CHECK(line.area.bottom <= kFoot);
            said += line.text;
        }
        // Joining the pieces shows that the last words were drawn too, and not cut off to satisfy
        // the limits above.
        CHECK(said.ends_with(c.end));
    }
}
