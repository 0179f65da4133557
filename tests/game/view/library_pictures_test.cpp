/*
 * Checks drawing helpers that need a Graphics or loaded sprite sets. A Painter form runs a given
 * function whenever it is drawn, so a test pushes the form, waits for a drawing step and then
 * checks what the function has left in its variables or among the touch regions.
 */
#include "game/view/library_pictures.h"

#include "game/fixture/stage.h"
#include "game/view/game_view.h"
#include "game/view/image_animation.h"
#include "game/view/sprite_drawing.h"

using namespace game;

namespace {

struct Painter : MyFormBase {
    explicit Painter(std::function<void(Graphics& g)> paint)
        : MyFormBase(AppData::FORMID_SUB), paint(std::move(paint)) {}
    void Draw(Graphics& g) override { paint(g); }
    std::function<void(Graphics& g)> paint;
};

}  // namespace

TEST_CASE("texts are made smaller to fit, but not in Japanese") {
    Stage stage;
    std::optional<TextFormat> roomy, tight, japanese;
    // The widths can only be measured while drawing, so the results leave the function through
    // optionals. An empty one after the wait means that there was no format.
    FormManager::GetInstance().Push(std::make_shared<Painter>([&](Graphics& g) {
        int whole = g.StringWidth("Herring stall");
        roomy = LF("12,4", g, "Herring stall", whole + 9);
        tight = LF("12,4", g, "Herring stall", whole - 9);
        // The language is shared by the whole program, so it is set back before the function ends.
        Language::Set(Language::JAPANESE);
        japanese = LF("12,4", g, "Herring stall", 1);
        Language::Set(Language::ENGLISH);
    }));
    stage.Wait(2);
    REQUIRE(roomy);
    CHECK(roomy->font == 12);
    REQUIRE(tight);
    CHECK(tight->font < 12);
    // "12,4" gives the font size and then x; only the size may shrink.
    CHECK(tight->x.value == 4);
    CHECK_FALSE(japanese);
}

TEST_CASE("only the visible part of an area reacts to touches") {
    Stage stage;
    FormManager::GetInstance().Push(std::make_shared<Painter>([](Graphics& g) {
        g.ClipRect(0, 0, 100, 100, true);
        // This area spans 80 to 130 and the clip ends at 100, which leaves a width of 20. The next
        // one begins at 120 and must leave no region.
        FillCommandArea(g, true, 80, 20, 50, 30, ID_BUTTON, 7);
        FillCommandArea(g, false, 120, 20, 50, 30, ID_BUTTON, 8);
        g.PopClip();
    }));
    stage.Wait(2);
    std::vector<int> values;
    for (const auto& region : GameView::GetInstance().GetComponents()) {
        if (region->id != ID_BUTTON) continue;
        values.push_back(region->value);
        CHECK(region->width == 20);
    }
    CHECK(values == std::vector{7});
}

TEST_CASE("animations of a set stop while it is not in the list") {
    Stage stage;
    using namespace AppData;
    const ResourceManager &com = *GetResourceManager(RSRES_COM),
                          &game = *GetResourceManager(RSRES_GAME);
    ResetImageAnimation();
    RemoveImageAnimation(RSRES_COM);
    for (int i = 0; i < 3; i++) UpdateImageAnimations();
    // -1 stands for a set that is not in the list; the other set has counted the three updates.
    CHECK(GetImageFrame(com) == -1);
    CHECK(GetImageFrame(game) == 3);
    AddImageAnimation(RSRES_COM);
    // Adding a set that is already in the list must not restart it, so one update leads from 3 to
    // 4, while the other set goes from 0 to 1.
    AddImageAnimation(RSRES_GAME);  // this animation continues
    UpdateImageAnimations();
    CHECK(GetImageFrame(com) == 1);
    CHECK(GetImageFrame(game) == 4);
    ResetImageAnimation();
    CHECK(GetImageFrame(com) == 0);
}
