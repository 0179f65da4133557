/*
 * Draws a sign in the lower right corner of the view, one pixel lower in every other span of 8
 * frames, and registers the touch.
 */
#include "game/screens/widgets/tap_to_go_on.h"

#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"

namespace game {

void DrawTapToGoOn(Graphics& g, int frame) {
    const GameView& view = GameView::GetInstance();
    g.PushOrigin(0, 0, false);
    DrawSprite(g, Sprites(), RESCOM_SEB_PUSH, view.GetGameWidth() - 22,
               view.GetGameHeight() - 18 + frame / 8 % 2);
    g.PopOrigin();
    GameView::AddTouch(ID_DLGCMD);
}

}  // namespace game
