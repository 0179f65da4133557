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
constexpr int kPause = 3, kMarkedWait = 20, kMarkedGrowth = 20;  // updates

}  // namespace

void BarGraph::ChangeValues(std::vector<int> values) {
    constexpr int kLeast = 10;
    values_ = std::move(values);
    maxValue_ = values_.empty() ? kLeast : std::max(std::ranges::max(values_), kLeast);
}

int BarGraph::ConvertValueToBarHeight(int value) const {
    int most = value > 0 ? kHighest : kDeepest;
    return value == 0 ? 0
                      : int(std::clamp<int64_t>(
                            std::abs(int64_t(value)) * 100 / maxValue_ * most / 100, 1, most));
}

void BarGraph::Flush() { frame_ = kMarkedWait + kMarkedGrowth + kPause * int(values_.size()); }

void BarGraph::Draw(Graphics& g, int x, int y) const {
    DrawBox(g, x, y, WIDTH, HEIGHT, {AppData::Rgb(117, 117, 117), AppData::Rgb(164, 199, 187)});
    g.FillRect(x + kStep * highlight_ + 2, y + 1, 16, HEIGHT - 2, AppData::Rgb(209, 237, 239));
    g.DrawLine(x + 1, y + kLine, x + WIDTH - 1, y + kLine, 1, AppData::Rgb(150, 150, 150));
    for (int i = 0; i < int(values_.size()); i++) {
        bool marked = i == highlight_, up = values_[i] >= 0;
        int grown =
            marked ? Graph::Easing(0, 100, kMarkedGrowth, frame_ - kMarkedWait - kPause * i, 80)
                   : Graph::Easing(0, 100, 10, frame_ - kPause * i, 10);
        int height = ConvertValueToBarHeight(values_[i]) * grown / 100;
        g.FillRect(x + 4 + kStep * i, up ? y + kLine - 1 - height : y + kLine, kBar, height,
                   up ? AppData::Rgb(marked ? 89 : 62, marked ? 237 : 197, marked ? 156 : 104)
                      : AppData::Rgb(marked ? 231 : 164, marked ? 6 : 80, marked ? 6 : 56));
    }
}

}  // namespace game
