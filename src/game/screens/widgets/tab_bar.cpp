#include "game/screens/widgets/tab_bar.h"

#include "game/main/colors.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {

TabBar::TabBar(SubForm& screen, std::vector<Tab> tabs) : TabBar(screen, std::move(tabs), Look{}) {}
TabBar::TabBar(SubForm& screen, std::vector<Tab> tabs, const Look& look)
    : Widget(screen), tabs_(std::move(tabs)), look_(look) {}

void TabBar::Draw(Graphics& g, int x, int y) {
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    const auto& [width, height, gap, seb] = look_;
    g.PushFont(10);
    for (int i = 0; i < int(tabs_.size()); i++, x += width + gap) {
        bool lit = i == current_;
        if (seb >= 0)
            DrawSprite(g, Sprites(), seb, x, y, {.frame = lit ? 0 : 1});
        else
            DrawBox(g, x, y, width, height,
                    {AppData::Rgb(227, 149, 75), AppData::Rgb(187, 114, 60)});
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(tabs_[i].name, x + width / 2, y + height / 2 + 1, AppData::ColorBlack,
                         kMiddle);
        if (!lit && seb < 0) Lib::FillAlpha(g, Graphics::BLACK, x, y, width, height);
        if (tabs_[i].isNew)
            DrawSprite(g, Sprites(), RESCOM_SEB_NEW, x, y - 5, {.frame = frame_, .scale = 50});
        GameView::AddTouch(g, ID_TAB, x, y, width, height, valueType_ | i,
                           TouchOption::Create().Margin(0, 0, 8, 2));
    }
    g.PopFont();
}

bool TabBar::OnTouch(const TouchEvent& e) {
    if (e.component->id != ID_TAB || TouchValueTypeOf(e.component->value) != valueType_)
        return false;
    int tab = TouchNumberOf(e.component->value);
    bool turned = e.type == TouchEvent::TYPE_UP || e.type == TouchEvent::TYPE_ENTER;
    if (turned && std::exchange(current_, tab) != tab) Widget::Tab(tab);
    return true;
}

}  // namespace game
