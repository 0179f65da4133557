/*
 * Checks the effects that light up where something was touched: which of them each kind of removal
 * takes away, and what size an effect gets from a button drawn at different scales. The first case
 * fills a manager of its own, while the second clicks a region of the game view and reads the
 * shared manager, which it has to clear around each round. The division of the pad into columns is
 * plain arithmetic and is checked without a stage.
 */
#include "game/view/touch_effect.h"

#include <doctest/doctest.h>

#include "game/fixture/stage.h"
#include "game/view/game_pad.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"

namespace game {

TEST_CASE("touch effects are removed by age, kind, surface and region") {
    Stage stage;
    // Two surfaces are needed because a key alone does not name a region: the second and the
    // fourth effect have the same key, one on the view and one on the pad.
    const SurfaceBase *view = &GameView::GetInstance(), *pad = &GamePad::GetInstance();
    struct {
        const char* what;
        void (*remove)(TouchEffectManager&, const SurfaceBase* view);
        std::vector<float> left;  // their x positions
    } cases[] = {
        {"the second", [](auto& m, auto*) { m.RemoveEffect(1); }, {0, 2, 3}},
        {"none is the ninth", [](auto& m, auto*) { m.RemoveEffect(9); }, {0, 1, 2, 3}},
        {"a kind", [](auto& m, auto*) { m.RemoveId(TouchEffect::ID_TAB); }, {0, 1, 3}},
        {"a surface", [](auto& m, auto* view) { m.RemoveSurface(view); }, {3}},
        {"regions of an id", [](auto& m, auto* view) { m.RemoveComponentId(view, 7); }, {2, 3}},
        {"one region",
         [](auto& m, auto* view) { m.RemoveComponentKey(view, TouchComponent::GetKey(7, 2)); },
         {0, 2, 3}},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        TouchEffectManager effects;
        // Each x equals the effect's position in the list, so the x values that remain tell which
        // effects were removed.
        effects.Add({.surface = view, .x = 0, .y = 0, .key = TouchComponent::GetKey(7, 1)});
        effects.Add({.surface = view, .x = 1, .y = 0, .key = TouchComponent::GetKey(7, 2)});
        effects.Add({.surface = view, .x = 2, .y = 0, .id = TouchEffect::ID_TAB});
        effects.Add({.surface = pad, .x = 3, .y = 0, .key = TouchComponent::GetKey(7, 2)});
        c.remove(effects, view);
        std::vector<float> left;
        for (const TouchEffect& effect : effects.effects()) left.push_back(effect.x);
        CHECK(left == c.left);
    }
}

TEST_CASE("a touched button shines in its place and size") {
    struct Form final : MyFormBase {
        explicit Form(int scale) : MyFormBase(AppData::FORMID_SUB), scale(scale) {}
        void Draw(Graphics& g) override {
            // The margin of 5 on each side makes the touch region 10 pixels wider and higher than
            // the picture.
            TouchOption option =
                TouchOption::Create({AppData::RSRES_GAME, RESGAME_SEB_RESCUE, 0, 0});
            DrawTouchButton(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_RESCUE, 100, 200,
                            {.kind = ID_BUTTON,
                             .value = 7,
                             .sprite = {.frame = 0, .scale = scale, .anchor = kMiddle},
                             .touch = option.Margin(5, 5, 5, 5)});
        }
        int scale;
    };
    for (int scale : {100, 50, 200}) {
        CAPTURE(scale);
        Stage stage;
        TouchEffectManager& effects = TouchEffectManager::GetInstance();
        FormManager::GetInstance().Push(std::make_shared<Form>(scale));
        stage.Wait(1);
        const Ref<TouchComponent> region = GameView::GetInstance().GetComponents().at(0);
        // Drops what earlier frames may have left, so the one effect found below comes from the
        // click.
        effects.Clear();
        GameView::GetInstance().OnTouchEvent({.type = TouchEvent::TYPE_CLICK, .component = region});
        // The effect grows from the middle of the button, so it needs the size.
        REQUIRE(effects.effects().size() == 1);
        const TouchEffect& effect = effects.effects()[0];
        // The margin is taken off again, and it is the same 10 pixels at each scale. One pixel of
        // difference is allowed for rounding.
        CHECK(std::abs(effect.width - float(region->width - 10)) <= 1);
        CHECK(std::abs(effect.height - float(region->height - 10)) <= 1);
        effects.Clear();
    }
}

TEST_CASE("columns of the game pad") {
    using Area = std::array<float, 3>;
    // The arguments are left, right, gap, column and number of columns; the result is left, right
    // and middle.
    CHECK(GamePad::GetDivisionArea(5, 105, 0, 0, 1) == Area{5, 105, 55});
    // Two gaps of 4 leave 92 for three columns, about 30.7 each. The middle one runs from 34.7 to
    // 65.3, which becomes 34 and 65, with its middle at 49.5.
    CHECK(GamePad::GetDivisionArea(0, 100, 4, 1, 3) == Area{34, 65, 49.5f});
    // Column 9 of 4 does not exist and is taken as column 3, from 75 to 100.
    CHECK(GamePad::GetDivisionArea(0, 100, 0, 9, 4) == Area{75, 100, 87.5f});  // the last one
}

}  // namespace game
