/*
 * Keeps a shared list of short messages and draws them while they rise and fade. Add stores the
 * translated text with the time, and Draw derives position, opacity and end from the age alone, so
 * no update step is needed. Expired messages leave the list only when Draw runs.
 */
#include "game/view/toast.h"

#include <algorithm>
#include <utility>

#include "base/clock.h"
#include "base/text.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

void Toast::Add(const std::string& message, int32_t color) {
    const GameView& view = GameView::GetInstance();
    Add(message, color, view.GetGameWidth() / 2, view.GetGameHeight() / 2);
}

void Toast::Add(const std::string& message, int32_t color, int x, int y) {
    constexpr int kHeight = 16;
    std::erase_if(messages_, [&](const Message& m) {  // the new one would lie over it
        // Only messages at the same x count as overlapping: one at y = 90 gives way to a new one
        // at 100, while one at 84 stays.
        return m.x == x && std::abs(m.y - y) < kHeight;
    });
    messages_.push_back({Language::LT(message), Clock::ElapsedMs(), color, x, y});
}

void Toast::ClearOld() {
    constexpr int kNow = 100;  // ms
    std::erase_if(messages_,
                  [now = Clock::ElapsedMs()](const Message& m) { return now - m.time > kNow; });
}

std::function<void()> Toast::Hold() {
    // The list is moved into the closure and left empty. Calling it goes through Add, so each
    // message gets a new time and its full life.
    return [held = std::exchange(messages_, {})] {
        for (const Message& m : held) Add(m.text, m.color, m.x, m.y);
    };
}

// A message that is wider than the window has two lines.
static std::vector<std::string> LinesOf(const Graphics& g, const std::string& text, float width) {
    size_t middle = text.size() / 2, before = text.rfind(' ', middle),
           after = text.find(' ', middle);
    if (g.StringWidthF(text) <= width || (before == text.npos && after == text.npos)) return {text};
    // Cuts at the space nearer to the middle, and at the later one if both are equally near. "ab
    // cdef gh" has its middle at 5 and spaces at 2 and 7, so it becomes "ab cdef" and "gh". The
    // space itself is dropped.
    bool isBefore = after == text.npos || (before != text.npos && middle - before < after - middle);
    size_t cut = isBefore ? before : after;
    return {text.substr(0, cut), text.substr(cut + 1)};
}

// Two seconds, and longer for what takes longer to read
static int LifeOf(const std::string& text) {
    constexpr int kShort = 20, kLetter = 60;
    // Counts code points and not bytes, so that accented or Asian text does not stay longer. 50
    // letters give 2000 + 60 * 30 = 3800 ms.
    return 2000 + kLetter * std::max(CountCodePoints(text) - kShort, 0);
}

void Toast::Draw(Graphics& g) {
    constexpr int kFade = 500;
    int64_t now = Clock::ElapsedMs();
    std::erase_if(messages_, [&](const Message& m) { return now - m.time > LifeOf(m.text); });
    auto width = float(GameView::GetInstance().GetGameWidth());
    for (const Message& m : messages_) {
        int age = int(now - m.time);
        g.PushFont(8);
        auto lines = LinesOf(g, m.text, width);
        float half = 0;
        for (const std::string& line : lines) half = std::max(half, g.StringWidthF(line) / 2);
        constexpr int kPadX = 5, kPadY = 8, kLine = 11;
        // Keeps the box inside the window: at a width of 240 and a half of 50, x stays between 55
        // and 185. The limit of width / 2 matters for clamp, whose lower bound must not exceed the
        // upper one; text that is too wide is simply centred.
        float edge = std::min(half + kPadX, width / 2);
        float x = std::clamp(float(m.x), edge, width - edge);
        // A second line moves the first up by 11 pixels. The text rises by one pixel every 100 ms.
        float y = float(m.y - kLine * int(lines.size() - 1)) - float(age) / 100;
        // The fade takes the last 500 ms: with a life of 2000 it begins at an age of 1500.
        int alpha = Graph::Easing(255, 0, kFade, age - (LifeOf(m.text) - kFade), 0);
        constexpr int kDark = 176;  // red letters are hard to read on grass
        Lib::FillAlpha(g, Graphics::BLACK, int(x - half) - kPadX, int(y) - kPadY,
                       int(2 * half) + 2 * kPadX, 2 * kPadY + kLine * int(lines.size() - 1),
                       kDark * alpha / 255);
        // The two weights add up to 255, so the letters blend into the picture as the box behind
        // them fades.
        g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
        g.SetColor(m.color);
        for (size_t i = 0; i < lines.size(); i++)
            g.DrawStringBold(lines[i], x, y + float(kLine * int(i)), Graphics::BLACK, kMiddle);
        g.PopRenderMode();
        g.PopFont();
    }
}

}  // namespace game
