#include "game/screens/widgets/walking_text.h"

#include <algorithm>
#include <cstdlib>

#include "graphics/graphics.h"

namespace game {

void DrawWalkingText(Graphics& g, const std::string& text, const WalkingText& place) {
    constexpr int kRest = 80;  // at both ends, to be read
    auto [x, y, width, frame, color] = place;
    int tooLong = g.StringWidth(text) - width;
    if (tooLong <= 0) {
        g.DrawString(text, x + width / 2, y, kMiddle, color);
        return;
    }
    int step = frame / 2 % (2 * (tooLong + kRest));
    int back = std::abs(step - tooLong - kRest);
    int gone = std::clamp(tooLong + kRest / 2 - back, 0, tooLong);
    g.ClipRect(x, y - 6, width, 12, true);
    g.DrawString(text, x - gone, y, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE, color);
    g.PopClip();
}

}  // namespace game
