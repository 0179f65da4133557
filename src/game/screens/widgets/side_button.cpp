/*
 * Computes places around a window of 240 pixels and draws touch buttons with centered text there.
 */
#include "game/screens/widgets/side_button.h"

#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {

Rect SidePlace(Side side, int place) {
    constexpr int kWindow = 240, kGap = 2, w = 48, h = 36;
    const GameView& view = GameView::GetInstance();
    // The rows need 240 + 2 * (36 + 2) = 316 pixels of height; a lower view gets columns.
    bool high = view.GetGameHeight() >= kWindow + 2 * (h + kGap);
    int before = high ? -h - kGap : -w - kGap;
    int across = side == Side::Before ? before : kWindow;
    // Place 1 on the side Before is {52, −38} in a high view and {−50, 40} in a low one. Negative
    // coordinates are intended, as the window itself starts at 0.
    int along = kGap + place * ((high ? w : h) + kGap);
    return high ? Rect{along, across, w, h} : Rect{across, along, w, h};
}

void DrawSideButton(Graphics& g, std::string_view text, Side side, int place, int number,
                    int valueType) {
    Rect at = SidePlace(side, place);
    DrawTouchButton(
        g, Sprites(), RESCOM_SEB_GROW_SUB_MENU, at.x, at.y,
        {.kind = ID_BUTTON, .value = valueType | number, .sprite = {.frame = 0}, .touch = {}});
    g.PushFont(10);
    TextLayout::Draw(g, Language::LT(text), at.x + 5, at.y + 5, 38, 25, AppData::ColorWhite, 1,
                     kMiddle);
    g.PopFont();
}

}  // namespace game
