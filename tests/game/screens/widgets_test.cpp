/*
 * Draws widgets in an open form and then reads what they left behind: touch regions in the game
 * view, returned widths and visible texts. Board turns a drawing function into a form. The regions
 * are registered during drawing, so a form has to be opened before they are looked up. The tests
 * of margins, bars and pictures of people need no form and call the classes directly.
 */
#include <doctest/doctest.h>

#include "base/dir.h"
#include "game/fixture/stage.h"
#include "game/screens/event_popup.h"
#include "game/screens/widgets/bar_graph.h"
#include "game/screens/widgets/key_buttons.h"
#include "game/view/animation_set.h"
#include "game/view/drawing_extensions.h"
#include "game/view/game_view_parts.h"
#include "game/view/human_resource_set.h"
#include "graphics/resource_manager.h"

namespace game {
namespace {

// The function runs again whenever the form is drawn, so what it captures by reference must live
// as long as the form is open.
struct Board final : SubForm {
    explicit Board(std::function<void(Graphics&)> draw) : draw(std::move(draw)) {}
    void OnDraw(Graphics& g) override { draw(g); }
    std::function<void(Graphics&)> draw;
};

}  // namespace

TEST_CASE("touches of buttons and arrows register their meaning") {
    Stage stage;
    constexpr int kNothing = -1;
    constexpr int kTop = Graphics::ANCHOR_TOP, kMiddleOf = Graphics::ANCHOR_MIDDLE;
    // For a case with kNothing, no region with the id may exist at all. For the others, a region
    // must match both the id and the value.
    struct {
        const char* what;
        std::function<void(Graphics&)> draw;
        int id, value;
    } cases[] = {
        {"a key", [](Graphics& g) { DrawButton2(g, "a", 9, 90, KEY_RIGHT); }, ID_KEYCLICK,
         KEYID_RIGHT},
        {"a value",
         [](Graphics& g) { DrawButton2(g, "a", 9, 90, -1, {}, ID_DLGSEL, VALUE_SELECT | 1); },
         ID_DLGSEL, VALUE_SELECT | 1},
        {"neither", [](Graphics& g) { DrawButton2(g, "a", 9, 90, -1); }, ID_KEYCLICK, kNothing},
        {"disabled", [](Graphics& g) { DrawButton2(g, "a", 9, 90, KEY_LEFT, {.enabled = false}); },
         ID_KEYCLICK, kNothing},
        {"with a price", [](Graphics& g) { DrawButton2WithCoin(g, 5, "a", 9, 90, KEY_LEFT); },
         ID_KEYCLICK, KEYID_LEFT},
        {"of any set",
         [](Graphics& g) { DrawButtonEx(g, 3, "a", 9, 90, Sprites(), RESCOM_SEB_BUTTON_00); },
         ID_BUTTON, VALUE_BUTTON | 3},
        {"a part of a picture",
         [](Graphics& g) {
             constexpr int kIcons = 196;
             AddTouch(g, ID_CARD, Sprites().GetImage(kIcons), 9, 90, 0, 0, 8, 8, VALUE_CARD | 3);
         },
         ID_CARD, VALUE_CARD | 3},
        {"arrows above", [](Graphics& g) { DrawArrowLR(g, 14, {.w = 140, .touchAnchor = kTop}); },
         ID_KEYPRESS, KEYID_LEFT},
        {"arrows beside",
         [](Graphics& g) { DrawArrowLR(g, 90, {.w = 200, .h = 50, .touchAnchor = kMiddleOf}); },
         ID_KEYPRESS, KEYID_RIGHT},
        {"arrows to look at", [](Graphics& g) { DrawArrowLR(g, 90, {.w = 200}); }, ID_KEYPRESS,
         kNothing},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        stage.Open(std::make_shared<Board>(c.draw));
        const GameView& view = GameView::GetInstance();
        if (c.value == kNothing)
            CHECK_FALSE(view.GetComponentId(c.id));
        else
            CHECK(view.GetComponent(c.id, c.value));
        // The form is closed before the next case, so that its regions cannot answer for those of
        // the following one.
        stage.Leave();
    }
    // The point becomes the middle of a box of 20 by 10: 100 - 20 / 2 = 90 and 50 - 10 / 2 = 45.
    CHECK(AnchorPos(100, 50, 20, 10, 2 | 4 | 32 | 64) == Pos{90, 45});
}

TEST_CASE("touch regions with the same value are distinguished by their key") {
    Stage stage;
    // Both regions have the same id and the value 0 and differ only in their key and place. The
    // left one starts at 20 and the right one at 120, so an x above 100 shows that the right one
    // was found.
    stage.Open(std::make_shared<Board>([](Graphics& g) {
        for (int key : {KEY_LEFT, KEY_RIGHT})
            GameView::AddTouch(g, ID_KEYCLICK, key == KEY_LEFT ? 20 : 120, 90, 20, 20, 0,
                               TouchOption::Create().Keys({key}));
    }));
    REQUIRE(GetComponent(ID_KEYCLICK, 0, KEY_RIGHT));
    CHECK(GetComponent(ID_KEYCLICK, 0, KEY_RIGHT)->x > 100);
    CHECK_FALSE(GetComponent(ID_KEYCLICK, 0, KEY_UP));
}

TEST_CASE("a number in a list of arguments is drawn without its minus") {
    Stage stage;
    int width = 0;
    // The width is stored by the drawing function and is compared with that of "12". A minus would
    // make it larger.
    stage.Open(std::make_shared<Board>(
        [&](Graphics& g) { width = DrawNum(g, Sprites(), -12, 50, 50, RESCOM_SEB_NUM_BLUE); }));
    CHECK(width > 0);
    CHECK(width == GetNumImageWidth(Sprites(), "12", RESCOM_SEB_NUM_BLUE));
}

TEST_CASE("a touch region can be larger by the same margin on all sides") {
    TouchOption option;
    // Margin changes the option that it is given, as the last check shows, and its result carries
    // the same 7 for all four sides.
    TouchOption::Sides reach = Margin(option, 7).margin;
    CHECK(std::array{reach.left, reach.right, reach.top, reach.bottom} == std::array{7, 7, 7, 7});
    CHECK(option.hasMargin);
}

TEST_CASE("a message can be shown without a row in the table") {
    Stage stage;
    // The title and the text are passed directly. Both contain an ampersand, which has to appear
    // unchanged.
    stage.Open(MakeEvent(0, "Bread & games", "Ada & Bea"));
    stage.Wait(50);
    CHECK(stage.Shows("Bread & games"));
    CHECK(stage.Shows("Ada & Bea"));
}

TEST_CASE("bars grow one after the other, the marked one last") {
    // The bar at index 0 is the marked one here. It must still be at 0 when the bar at index 1 has
    // finished, and Flush then completes it without further updates.
    BarGraph graph({10, -3, 5});
    CHECK(graph.CalculateHeightRatioOf(1) == 0);
    for (int i = 0; i < 16; i++) graph.Update();
    CHECK(graph.CalculateHeightRatioOf(1) == 100);
    CHECK(graph.CalculateHeightRatioOf(0) == 0);
    graph.Flush();
    CHECK(graph.CalculateHeightRatioOf(0) == 100);
    CHECK(BarGraph::GetBarAscentOf(-3) == 31);
    CHECK(BarGraph::GetBarAscentOf(5) == 30);
}

TEST_CASE("pictures of a person from the front and from behind") {
    // Each picture id is 100 plus its index, so the result tells which entry of the list was
    // taken.
    List<int> own;
    for (int i = 0; i < 20; i++) own.push_back(100 + i);
    for (int dir = 0; dir < Dir::END; dir++) {
        CAPTURE(dir);
        constexpr auto kSet = HumanResourceSet::TYPE_BATH;
        // Right and down show the front, and the other directions show the back.
        bool front = dir == Dir::RIGHT || dir == Dir::DOWN;
        const auto& row =
            front ? HumanResourceSet::FRONT_IMG_IDS[kSet] : HumanResourceSet::BACK_IMG_IDS[kSet];
        LayerList images;
        AnimationSet::SetImgIds(images, kSet, own, dir);
        // The sizes must agree before the loop reads the images by the index of the row.
        REQUIRE(images.size() == std::size(row));
        // An entry of the row is an index into the person's own pictures, so 3 gives 103. A
        // negative entry stands for no such index and is passed on unchanged.
        for (size_t i = 0; i < std::size(row); i++)
            CHECK(images[i] == (row[i] < 0 ? row[i] : 100 + row[i]));
    }
}

}  // namespace game
