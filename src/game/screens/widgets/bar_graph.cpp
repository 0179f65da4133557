/*
 * Turns a list of numbers into bars that grow upwards or downwards from a line, one shortly after
 * the other. ChangeValues sets the scale, Update advances a shared frame counter, and Draw derives
 * the height of each bar from both, so nothing is stored per bar.
 */
#include "game/screens/widgets/bar_graph.h"

#include <algorithm>

#include "game/common/colors.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"

namespace game {
namespace {

constexpr int kLine = 31, kBar = 12, kStep = 15;
constexpr int kHighest = 27, kDeepest = 13;
// A transparent colour.
constexpr int32_t Glass(int r, int g, int b) { return AppData::Rgb(r, g, b, 192); }
constexpr int kPause = 3, kMarkedWait = 20, kMarkedGrowth = 20;  // updates

}  // namespace

void BarGraph::ChangeValues(std::vector<int> values) {
    constexpr int kLeast = 10;
    values_ = std::move(values);
    // The scale has a floor of 10, so small values don't fill the graph and the division by
    // maxValue_ is defined. It follows the largest signed value, so {-50, 20} gives 20.
    maxValue_ = values_.empty() ? kLeast : std::max(std::ranges::max(values_), kLeast);
}

int BarGraph::ConvertValueToBarHeight(int value) const {
    int most = value > 0 ? kHighest : kDeepest;
    // With a maximum of 10, a value of 5 gives 50 percent of 27, so 13 pixels. Other than 0, a
    // value gets at least 1 pixel, and a deep negative one is cut at 13. 64 bits keep the product
    // from overflowing.
    return value == 0 ? 0
                      : int(std::clamp<int64_t>(
                            std::abs(int64_t(value)) * 100 / maxValue_ * most / 100, 1, most));
}

// Depends on the number of values, so call it after ChangeValues.
void BarGraph::Flush() { frame_ = kMarkedWait + kMarkedGrowth + kPause * int(values_.size()); }

int BarGraph::CalculateHeightRatioOf(int index) const {
    // Bar 4 starts at frame 12. If it is the marked one, it waits 20 more updates and starts at
    // 32.
    int frame = frame_ - kPause * index;
    return index == highlight_ ? Graph::Easing(0, 100, kMarkedGrowth, frame - kMarkedWait, 80)
                               : Graph::Easing(0, 100, 10, frame, 10);
}

int BarGraph::GetBarAscentOf(int value) { return value < 0 ? kLine : kLine - 1; }

int BarGraph::GetAnchorOf(int value) {
    return value < 0 ? Graphics::ANCHOR_TOP : Graphics::ANCHOR_BOTTOM;
}

int32_t BarGraph::GetBarColorOf(int value, bool isHighlight) {
    if (value < 0) return isHighlight ? Glass(231, 6, 6) : Glass(164, 80, 56);
    return isHighlight ? Glass(89, 237, 156) : Glass(62, 197, 104);
}

void BarGraph::DrawBar(Graphics& g, int x, int y, int height, int32_t color, int anchor) {
    g.FillRect(x, anchor & Graphics::ANCHOR_BOTTOM ? y - height : y, kBar, height, color);
}

void BarGraph::Draw(Graphics& g, int x, int y) const {
    DrawBox(g, x, y, WIDTH, HEIGHT, {Glass(117, 117, 117), Glass(164, 199, 187)});
    // The band is drawn before the bars so that it lies behind them. It is 16 wide and leaves 2
    // pixels on both sides of a bar.
    g.FillRect(x + kStep * highlight_ + 2, y + 1, 16, HEIGHT - 2, Glass(209, 237, 239));
    g.DrawLine(x + 1, y + kLine, x + WIDTH - 1, y + kLine, 1, Glass(150, 150, 150));
    for (int i = 0; i < int(values_.size()); i++) {
        int value = values_[i];
        DrawBar(g, x + 4 + kStep * i, y + GetBarAscentOf(value),
                ConvertValueToBarHeight(value) * CalculateHeightRatioOf(i) / 100,
                GetBarColorOf(value, i == highlight_), GetAnchorOf(value));
    }
}

}  // namespace game
