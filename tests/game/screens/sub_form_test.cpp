/*
 * Tests what screens have in common: input, the close button and errors. Diary is a small screen
 * with tabs, a list and two buttons that writes down each call it gets, so a test can compare this
 * text with what the player did. Stage opens the screens, and its taps find their target by the
 * texts that OnDraw has drawn.
 */
#include <doctest/doctest.h>

#include "expected_errors.h"
#include "game/fixture/stage.h"
#include "game/screens/town/open.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/tab_bar.h"

namespace game {
namespace {

// Records the actions of the player.
class Diary final : public SubForm {
  public:
    explicit Diary(int& faults) : SubForm({.left = SOFT_NEXT}), faults_(faults) {}
    std::string told;

  private:
    void OnInit() override { list_.Show(40); }
    // Writes -1 if no row is chosen, so a select without a choice can be told from one on row 0.
    void OnSelect() override { told += fmt::format("select{} ", list_.chosen().value_or(-1)); }
    void OnBack() override { told += "back "; }
    void OnLabel() override { told += "label "; }
    void OnTab(int tab) override {
        told += fmt::format("tab{} ", tab);
        // A new Show also drops the chosen row, which the case "and leaves nothing chosen" relies
        // on.
        list_.Show(3);
    }
    void OnButton(int button) override {
        if (button == 9) throw std::logic_error("as ordered");
        told += fmt::format("button{} ", button);
    }
    void OnFinish() override { faults_++; }
    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        tabs_.Draw(g, 10, 20);
        list_.Draw(g, 10, 50, [&](int i, int x, int y) {
            g.DrawString(fmt::format("row {}", i), x + 5, y + 5);
        });
        DrawButton(g, "push", 10, 150, 4);
        DrawButton(g, "break", 120, 150, 9);
    }

    int& faults_;
    TabBar tabs_{*this, {{"left"}, {"right"}}};
    // With asksTwice the first tap on a row only chooses it, and a second tap on the same row
    // calls OnSelect.
    ScreenList list_{*this, {.cellW = 100, .cellH = 20, .height = 90, .asksTwice = true}};
};

}  // namespace

TEST_CASE("touches and keys have the same effect on a screen") {
    Stage stage;
    int finished = 0;
    auto diary = std::make_shared<Diary>(finished);
    stage.Open(diary);
    struct {
        std::string what;
        std::function<void()> act;
        std::string told;
    } cases[] = {
        {"a button", [&] { stage.Tap("push"); }, "button4 "},
        {"the first tap chooses", [&] { stage.Tap("row 2"); }, ""},
        {"the second one opens", [&] { stage.Tap("row 2"); }, "select2 "},
        {"keys go on from there", [&] { stage.Press(KEY_DOWN), stage.Press(KEY_SELECT); },
         "select3 "},
        {"a tab opens nothing", [&] { stage.Tap("right"); }, "tab1 "},
        {"and leaves nothing chosen", [&] { stage.Press(KEY_SELECT); }, "select-1 "},
        {"the one that is open stays so", [&] { stage.Tap("right"); }, ""},
        {"up goes round the end", [&] { stage.Press(KEY_UP), stage.Press(KEY_UP); }, ""},
        {"to the last", [&] { stage.Press(KEY_SELECT); }, "select2 "},
        {"the corners", [&] { stage.Press(KEY_SOFT1), stage.Press(KEY_SOFT2); }, "label back "},
    };
    // The cases build on each other and must keep their order: row 2 is chosen by a tap, so
    // KEY_DOWN leads to row 3. Only the text is cleared in between.
    for (auto& c : cases) {
        CAPTURE(c.what);
        diary->told = "";
        c.act();
        CHECK(diary->told == c.told);
    }
}

TEST_CASE("the button that closes a window leaves its neighbours free") {
    struct {
        SubFormRef screen;
        PointF neighbour;
    } cases[] = {
        {CreateCollectionList(COLLECTION_LIST_MODE_READONLY, nullptr, nullptr),
         {222, 88}},                        // a tab
        {CreateBuildingList(), {208, 65}},  // the arrow to the next town
    };
    Stage stage;
    for (const auto& [screen, neighbour] : cases) {
        stage.Open(screen);
        // The neighbours lie close to the close button at 222, 65: the tab is 23 lower and the
        // arrow 14 to the left. A touch area that is too large would close the screen here.
        stage.Tap(neighbour);
        CHECK(stage.top() == screen.get());
        stage.Tap(PointF{222, 65});
        CHECK(stage.top() != screen.get());
    }
}

TEST_CASE("a screen with an error closes with one message, and the screen below continues") {
    Stage stage;
    int finished = 0;
    auto below = std::make_shared<Diary>(finished);
    stage.Open(below);
    stage.Open(std::make_shared<Diary>(finished));
    ExpectedErrors errors;
    stage.Tap("break");
    CHECK(errors.Count() == 1);
    // Only the upper screen may finish. Both share this counter, so 2 would mean that the error
    // also closed the one below.
    CHECK(finished == 1);
    CHECK(stage.Shows("this screen has closed"));
    stage.Tap("Got it");
    CHECK(stage.top() == below.get());
    // The lower screen must still take input after the message is gone, not merely be on top.
    stage.Tap("push");
    CHECK(below->told == "button4 ");
}

}  // namespace game
