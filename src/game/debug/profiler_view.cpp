#include "game/debug/profiler_view.h"

#include <algorithm>

#include "base/profiler.h"
#include "game/main/colors.h"
#include "graphics/graphics.h"

namespace game {

// The slowest rows, in their order.
void DrawProfiler(Graphics& g) {
    constexpr int kLine = 10, kRows = 28, kWidth = 190;
    if (Profiler::Mode() == Profiler::Off) return;
    std::vector<Profiler::Row> rows = Profiler::Logs();
    if (rows.size() > kRows) {
        std::vector<double> times;
        for (const auto& row : rows) times.push_back(row.millis);
        std::ranges::nth_element(times, times.begin() + kRows, std::greater());
        std::erase_if(rows,
                      [least = times[kRows]](const auto& row) { return row.millis <= least; });
    }
    g.FillRect(0, 0, kWidth, float(kLine * int(rows.size()) + 4), AppData::Rgb(0, 0, 0, 160));
    g.PushFont(kLine);
    g.SetColor(AppData::ColorWhite);
    for (int y = 2; const auto& row : rows) {
        g.DrawPlain(fmt::format("{} ({})", row.name, row.calls), float(4 + 6 * row.rank), float(y),
                    17, false, 0);
        g.DrawPlain(fmt::format("{:.2f} ms", row.millis), kWidth - 4, float(y),
                    Graphics::ANCHOR_RIGHT, false, 0);
        y += kLine;
    }
    g.PopFont();
}

}  // namespace game
