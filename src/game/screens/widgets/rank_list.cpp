/*
 * Turns rows sorted by rank into one flat list in which headings are rows as well, so that the
 * list scrolls them like names. Show has to run again when names or counts change, because the
 * rows are copied.
 */
#include "game/screens/widgets/rank_list.h"

#include "game/common/colors.h"
#include "game/data/gacha_prize.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {

void RankList::Show(const std::vector<Row>& rows) {
    rows_.clear();
    for (const Row& row : rows) {
        // A heading goes in wherever the rank changes: ranks 2, 2, 1 become five rows. Unsorted
        // input would repeat headings.
        if (rows_.empty() || rows_.back().rank != row.rank) rows_.push_back({row.rank, ""});
        rows_.push_back(row);
    }
    list_.Show(int(rows_.size()));
}

void RankList::Draw(Graphics& g, int x, int y) {
    DrawBox(g, x, y, 213, 166, {AppData::Rgb(0xD5, 0x97, 0x56), AppData::Rgb(0xFF, 0xF7, 0xE8)});
    list_.Draw(g, x + 1, y + 1, [&](int i, int cx, int cy) { DrawRow(g, rows_[i], cx, cy); });
}

void RankList::DrawRow(Graphics& g, const Row& row, int x, int y) const {
    using AppData::Rgb;
    auto draw = [&](std::string_view text, int at, int anchor, int color) {
        g.DrawString(text, x + at, y + 9, anchor | Graphics::ANCHOR_MIDDLE, color);
    };
    // The empty name is the only sign of a heading, so real rows need a name. The rank is an index
    // into the alphabet table.
    if (row.name.empty()) {
        DrawBox(g, x + 1, y + 1, 209, 15, {Rgb(0x99, 0x60, 0x35), Rgb(0x4D, 0x31, 0x1B)});
        return draw(Language::LT("<0> ランク", GachaPrize::RANK_ALPHABETS[row.rank]), 105,
                    Graphics::ANCHOR_CENTER, AppData::ColorWhite);
    }
    draw(row.name, 9, 0, AppData::ColorBlack);
    if (row.count < 0) return;
    draw("所持x", 186, Graphics::ANCHOR_RIGHT, AppData::ColorBlue);
    draw(std::to_string(row.count), 206, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
}

}  // namespace game
