#include "game/view/toast.h"

#include <algorithm>

#include "base/clock.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {

void Toast::Add(const std::string& message, int32_t color) {
    const GameView& view = GameView::GetInstance();
    Add(message, color, view.GetGameWidth() / 2, view.GetGameHeight() / 2);
}

void Toast::Add(const std::string& message, int32_t color, int x, int y) {
    messages_.push_back({message, Clock::ElapsedMs(), color, x, y});
}

void Toast::Draw(Graphics& g) {
    constexpr int kLife = 2000, kFade = 500;
    int64_t now = Clock::ElapsedMs();
    std::erase_if(messages_, [&](const Message& m) { return now - m.time > kLife; });
    auto width = float(GameView::GetInstance().GetGameWidth());
    for (const Message& m : messages_) {
        int age = int(now - m.time);
        g.PushFont(8);
        float half = g.StringWidthF(m.text) / 2;
        float x = std::max(std::min(float(m.x), width - half), half);
        float y = float(m.y) - float(age) / 100;
        int alpha = Graph::Easing(255, 0, kFade, age - (kLife - kFade), 0);
        constexpr int kPadX = 5, kPadY = 8, kDark = 176;  // red letters are hard to read on grass
        Lib::FillAlpha(g, Graphics::BLACK, int(x - half) - kPadX, int(y) - kPadY,
                       int(2 * half) + 2 * kPadX, 2 * kPadY, kDark * alpha / 255);
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        g.SetColor(m.color);
        g.DrawStringBold(m.text, x, y, Graphics::BLACK, kMiddle);
        g.PopRenderMode();
        g.PopFont();
    }
}

}  // namespace game
