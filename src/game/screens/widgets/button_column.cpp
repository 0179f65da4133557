/*
 * Stacks large buttons, and fades and lowers them before the screen closes. Update counts the
 * frames, and Draw reads these counters both for the motion and for whether the rows accept
 * touches.
 */
#include "game/screens/widgets/button_column.h"

#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

void ButtonColumn::Leave() {
    // Calls during the opening or a second call while leaving have no effect, so the closing can't
    // start over.
    if (IsStill()) leaving_ = 1;
}

void ButtonColumn::Update() {
    frame_++;
    // leaving_ counts only once it has been set to 1. It then reaches kSlide and closes the screen
    // on the fourth update after Leave.
    if (leaving_ && leaving_++ == kSlide) Close();
}

void ButtonColumn::Draw(Graphics& g, const std::vector<Row>& rows) {
    // The gap after the last row is not counted: 3 rows with a gap of 1 are 3 * 58 - 1 = 173 high.
    SetOffsetPosCenter(g, kWidth, int(rows.size()) * step_ - (step_ - kHeight), -3);
    int sunk = std::max(leaving_ - 1, 0);
    int strength = Graph::Easing(255, 0, kSlide - 1, sunk, -100);
    g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
    for (int i = 0; i < int(rows.size()); i++)
        DrawRow(g, rows[i], i, i * step_ + Graph::Easing(0, 10, kSlide - 1, sunk, -100));
    g.PopRenderMode();
}

void ButtonColumn::DrawRow(Graphics& g, const Row& row, int index, int y) {
    // The pale mode is limited to the box; the caption shows the state by its gray colour instead.
    if (!row.enabled) g.PushRenderMode(Graphics::OP_ADD, 128, 127);
    DrawSprite(g, Sprites(), RESCOM_SEB_SHOP_SELECT_BOX, 0, y);
    if (!row.enabled) g.PopRenderMode();
    g.SetColor(row.enabled ? AppData::ColorBlack : AppData::ColorGray);
    g.DrawStringBold(row.caption, row.captionX, y + (row.note.empty() ? 28 : 20),
                     AppData::ColorWhite, kMiddle);
    if (!row.note.empty()) {
        g.PushFont(10);
        g.SetColor(AppData::ColorBlack);
        g.DrawStringBold(row.note, row.captionX, y + 38, AppData::ColorWhite, kMiddle);
        g.PopFont();
    }
    if (row.draw) row.draw(g, 0, y);
    // The touch area is left out for a disabled row and while the column moves.
    bool works = row.enabled && IsStill();
    if (works) GameView::AddButton(g, index, 0, y, kWidth, kHeight);
    marked_.Draw(g, index, {0, y, kWidth, kHeight}, works);
}

}  // namespace game
