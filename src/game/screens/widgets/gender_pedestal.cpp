/*
 * Draws one figure of a choice with its gender sign, and registers the touch area that reports the
 * gender as a button number.
 */
#include "game/screens/widgets/gender_pedestal.h"

#include <utility>

#include "game/view/game_view.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"

namespace game {

void DrawGenderPedestal(Graphics& g, int x, int y, int gender, bool selected,
                        const std::function<void(int x, int y)>& drawFigure) {
    // This mode also applies to whatever drawFigure draws, and it must be reset afterwards so that
    // later drawing is not affected.
    if (!selected) g.SetRenderMode(Graphics::OP_REPL, 128, 128);
    Sprites().DrawSebAnchor(g, x + 3, y - 48, RESCOM_SEB_GENDER, gender, Graphics::ANCHOR_CENTER);
    drawFigure(x, y);
    if (!selected) g.SetRenderMode();
    constexpr int kArrow = 32, kOther = 12;  // there can be an arrow beside the figure
    // Gender 0 gets margins of 32 and 12, any other value the mirrored pair.
    auto [left, right] = gender == 0 ? std::pair(kArrow, kOther) : std::pair(kOther, kArrow);
    GameView::AddTouch(g, ID_BUTTON, x - 12, y - 30, 24, 30, VALUE_BUTTON | gender,
                       TouchOption::Create().Margin(left, right, 20, 0));
}

}  // namespace game
