/*
 * Lists the measured times as a table in the top left corner, and draws nothing while the profiler
 * is hidden.
 */
#include "game/debug/profiler_view.h"

#include "base/profiler.h"
#include "game/common/colors.h"
#include "graphics/graphics.h"

namespace game {

void DrawProfiler(Graphics& g) {
    constexpr int kLine = 10, kWidth = 190;
    constexpr double kLeast = 0.01;  // ms
    if (!Profiler::Visible()) return;
    std::vector<Profiler::Row> rows = Profiler::Logs();
    // Must come before the box is drawn, whose height follows the number of rows left: five rows
    // and the title need 64 pixels.
    std::erase_if(rows, [](const Profiler::Row& row) { return row.millis < kLeast; });
    g.FillRect(0, 0, kWidth, kLine * int(rows.size() + 1) + 4, AppData::Rgb(0, 0, 0, 160));
    g.PushFont(kLine);
    g.SetColor(AppData::Rgb(255, 128, 255));
    g.DrawPlain(Profiler::Title(), 4, 2, kTopLeft, false, 0);
    for (int y = 2 + kLine; const auto& row : rows) {
        // Top ranks are cyan, and each deeper rank is indented by 6 pixels, so rank 2 starts at x
        // = 16.
        g.SetColor(row.rank == 0 ? AppData::Rgb(0, 255, 255) : AppData::ColorWhite);
        g.DrawPlain(fmt::format("{} ({})", row.name, row.calls), 4 + 6 * row.rank, y, kTopLeft,
                    false, 0);
        g.DrawPlain(fmt::format("{:.2f} ms", row.millis), kWidth - 4, y, Graphics::ANCHOR_RIGHT,
                    false, 0);
        y += kLine;
    }
    g.PopFont();
}

}  // namespace game
