/*
 * Shows tabs as a strip or as one name between arrows, and turns touches into a change of
 * current_. Both ways of drawing register regions whose value joins valueType_ with the number of
 * a tab; OnTouch takes it apart again and tells arrows from tabs by the id. Widget::Tab is called
 * only if the number differs from the current one.
 */
#include "game/screens/widgets/tab_bar.h"

#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_effect.h"
#include "game/view/wide_katakana.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "language/language.h"

namespace game {

// The names are views, so their texts have to outlive the bar.
TabBar::TabBar(SubForm& screen, std::vector<Tab> tabs, int width)
    : Widget(screen), tabs_(std::move(tabs)), width_(width) {}

void TabBar::Draw(Graphics& g, int x, int y) {
    constexpr int32_t kEdge = AppData::Rgb(0x4F, 0x30, 0x40), kDim = AppData::Rgb(0xEB, 0xCA, 0x8E);
    g.PushFont(10);
    for (int i = 0; i < int(tabs_.size()); i++, x += width_ + 1) {
        bool open = i == current_;
        DrawWide(g, Sprites(), open ? RESCOM_SEB_TAB_OPEN : RESCOM_SEB_TAB, x, y, width_);
        g.SetColor(open ? AppData::ColorWhite : kDim);
        g.DrawStringBold(WidenKatakana(g, Language::LT(tabs_[i].name), width_ - 4), x + width_ / 2,
                         y + kHeight / 2 + 2, kEdge, kMiddle);
        if (tabs_[i].isNew)
            DrawSprite(g, Sprites(), RESCOM_SEB_NEW, x + 2, y - 3, {.frame = frame_, .scale = 50});
        GameView::AddTouch(g, ID_TAB, x, y, width_, kHeight, valueType_ | i,
                           TouchOption::Create().Margin(0, 0, 8, 2));
    }
    g.PopFont();
}

void TabBar::DrawBetweenArrows(Graphics& g, std::string_view title) {
    constexpr int kLeft = 16, kRight = 103, kMiddleX = 60, y = 63, kReach = 14;
    int count = int(tabs_.size());
    for (int step : {-1, 1}) {
        int x = step < 0 ? kLeft : kRight;
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS, frame_, step > 0);
        // The region already carries the tab to open, not a direction. Adding count keeps the
        // remainder positive: with 3 tabs and tab 0 open, the left arrow gives (0 − 1 + 3) % 3 =
        // 2. At least one tab is required.
        GameView::AddTouch(g, ID_BUTTON, x - kReach, y - kReach, 2 * kReach, 2 * kReach,
                           valueType_ | ((current_ + step + count) % count));
    }
    std::string text = Language::LT(tabs_[current_].name);
    if (!title.empty()) text = Language::LT(title) + " " + text;
    // The limit is 103 − 16 − 14 = 73 pixels. The font is popped below under the same condition.
    bool isLong = g.StringWidth(text) > kRight - kLeft - kReach;
    if (isLong) g.PushFont(8);
    g.SetColor(AppData::ColorWhite);
    g.DrawStringBold(text, kMiddleX, y, AppData::ColorBrown, kMiddle);
    if (isLong) g.PopFont();
}

bool TabBar::OnTouch(const TouchEvent& e) {
    if (TouchValueTypeOf(e.component->value) != valueType_) return false;
    int tab = TouchNumberOf(e.component->value);
    if (e.component->id == ID_BUTTON) {  // an arrow
        // The exchange comes second, so that current_ stays as it is for events other than a
        // click. It returns the old tab, which tells whether anything changed.
        if (e.type == TouchEvent::TYPE_CLICK && std::exchange(current_, tab) != tab)
            Widget::Tab(tab);
        return true;
    }
    // Entering counts too, so a finger that started on a tab can slide along the strip and open
    // one after the other.
    bool turned = (e.type == TouchEvent::TYPE_UP || e.type == TouchEvent::TYPE_ENTER) &&
                  GameView::GetInstance().CheckFirstTouch(ID_TAB);  // no swipe that only ends here
    if (turned && std::exchange(current_, tab) != tab) {
        Shine(*e.component);
        Widget::Tab(tab);
    }
    return true;
}

// The effect is drawn later by its manager, so the lambda holds a copy of the width and not a
// pointer to this bar.
void TabBar::Shine(const TouchComponent& region) const {
    TouchEffectManager::GetInstance().Add(
        {.surface = region.surface_,
         .x = float(region.paintX),
         .y = float(region.paintY),
         .width = float(width_),
         .height = kHeight,
         .draw = [width = width_](
                     Graphics& g, float x, float y,
                     int) { DrawWide(g, Sprites(), RESCOM_SEB_TAB_OPEN, int(x), int(y), width); },
         .id = TouchEffect::ID_TAB,
         .key = region.GetKey()});
}

}  // namespace game
