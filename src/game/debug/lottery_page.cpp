/*
 * Lets a developer compare the odds of the lotteries by drawing up to 10,000 prizes in one go.
 * Update reads the keys and keeps the lottery, the number of draws and the drawn prizes. Draw
 * works out the rest from these prizes each time: the totals by rank and the rows of the list,
 * either single or grouped by kind. The scroll position is kept in the menu, not in the page.
 */
#include <algorithm>
#include <array>

#include "base/list_util.h"
#include "game/common/colors.h"
#include "game/common/soft_labels.h"
#include "game/data/map_chip_data.h"
#include "game/debug/debug_form.h"
#include "game/progress/gacha_system.h"
#include "game/screens/shops/gacha_parts.h"
#include "game/screens/widgets/chip_model.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// Draws many prizes of a lottery at once, without giving them to the player.
class LotteryPage final : public DebugPage {
  public:
    void Update(DebugForm& menu) override {
        constexpr int kStep = 10, kMost = 10'000, kTypes = int(std::size(GACHA_TYPES));
        Canvas& canvas = Canvas::GetInstance();
        Keys keys{.left = canvas.CheckKeyRepeat(KEY_LEFT),
                  .right = canvas.CheckKeyRepeat(KEY_RIGHT)};
        if (keys.left || keys.right) {
            type_ = Cycle(type_, kTypes, keys);
            // The prizes came from the lottery chosen before, so they must not stay under the new
            // title.
            prizes_.clear();
        }
        // Both limits are multiples of the step, so the count stays between 10 and 10,000 and can
        // never reach 0.
        if (canvas.CheckKeyRepeat(KEY_UP)) count_ = std::min(count_ + kStep, kMost);
        if (canvas.CheckKeyRepeat(KEY_DOWN)) count_ = std::max(count_ - kStep, kStep);
        // KEY_USER1 comes from the touch button that Draw registers; the select key does the same.
        bool draws = canvas.CheckKeyPulse(KEY_USER1) || canvas.CheckKeyPulse(KEY_SELECT);
        // If this lottery cannot be drawn from, the former prizes stay. A new draw begins with the
        // grouped list.
        if (draws && GachaSystem::CanLot(GACHA_TYPES[type_])) {
            prizes_ = GachaSystem::Lot(GACHA_TYPES[type_], count_);
            showsAll_ = false;
        }
        if (AppData::IsPushSoftLabel(AppData::SOFT_SWITCH)) showsAll_ ^= true;
        // The list may be much shorter now, so it starts at the top again.
        if (draws || AppData::IsPushSoftLabel(AppData::SOFT_SWITCH)) menu.scrollValue2_ = 0;
    }

    void Draw(DebugForm& menu, Graphics& g) override {
        constexpr int kCenter = Graphics::ANCHOR_CENTER;
        g.SetColor(AppData::ColorWhite);
        g.DrawString(
            fmt::format("#{} {}", type_,
                        Language::LT(GachaSystem::GetGachaExplainText(GACHA_TYPES[type_]))),
            120, 8, kCenter);
        g.DrawString(fmt::format("{} {}", Language::LT("回す回数"), count_), 120, 24, kCenter);
        menu.DrawArrowRow(g, 44, 10);
        g.FillRect(170, 40, 60, 22, AppData::ColorWhite);
        g.DrawString("実行", 200, 46, kCenter, AppData::ColorBlack);
        GameView::AddTouch(g, ID_KEYCLICK, 170, 40, 60, 22, KEYID_USER1);
        if (prizes_.empty()) return;

        // The rank is used directly as an index, so it has to lie from 0 to RANK_END - 1.
        std::array<int, GachaPrize::RANK_END> ofRank{};
        for (const GachaPrize& prize : prizes_) ofRank[prize.Rank]++;
        g.SetColor(AppData::ColorWhite);
        // Four totals fit on a line: rank 5 is drawn at x = 68, y = 86.
        for (int rank = 0; rank < GachaPrize::RANK_END; rank++)
            g.DrawString(fmt::format("{}: {}", GachaPrize::RANK_ALPHABETS[rank], ofRank[rank]),
                         10 + rank % 4 * 58, 70 + rank / 4 * 16);
        DrawPrizes(menu, g, showsAll_ ? All() : Kinds());
    }
    int LeftLabel() const override { return AppData::SOFT_SWITCH; }

  private:
    // A line of the list; `count` is 1 in the full list and the number of equal prizes in the
    // grouped one.
    struct Row {
        GachaPrize prize;
        int count;
    };
    std::vector<Row> All() const {
        std::vector<Row> rows;
        for (const GachaPrize& prize : prizes_) rows.push_back({prize, 1});
        return rows;
    }
    std::vector<Row> Kinds() const {  // best ones first
        std::vector<Row> rows;
        // Each prize is searched among the rows found so far, so the work grows with draws times
        // kinds, and Draw repeats it each time. Drawing A, B, A gives A with 2 and B with 1.
        for (const GachaPrize& prize : prizes_) {
            if (Row* same = Search(rows, prize, &Row::prize))
                same->count++;
            else
                rows.push_back({prize, 1});
        }
        // The sort is stable, so prizes of equal rank stay in the order in which they first came
        // up.
        std::ranges::stable_sort(rows, std::greater(),
                                 [](const Row& row) { return row.prize.Rank; });
        return rows;
    }

    static void DrawPrizes(DebugForm& menu, Graphics& g, const std::vector<Row>& rows) {
        constexpr int kTop = 108, kHeight = 20;
        // A screen 320 high has room for (320 - 108 - 44) / 20 = 8 rows. At least one is kept on
        // lower screens.
        int visible = std::max((menu.GetGameHeight() - kTop - 44) / kHeight, 1);
        // With 30 rows and 8 visible the scroll runs from 0 to 22. The inner maximum keeps the
        // upper limit from going below 0 when all rows fit, as clamp requires.
        int scroll = std::clamp(menu.scrollValue2_, 0, std::max(int(rows.size()) - visible, 0));
        g.PushFont(10);
        for (int i = scroll; i < std::min(scroll + visible, int(rows.size())); i++) {
            const auto& [prize, count] = rows[i];
            // Every other picture is moved 25 pixels to the right, which leaves more room between
            // neighbours. The shift follows the row number, so a row keeps its side while
            // scrolling.
            int y = kTop + kHeight * (i - scroll), x = 62 + 25 * (i % 2);
            g.SetColor(AppData::ColorWhite);
            g.DrawString(fmt::format("{}:", i + 1), 4, y + 5);
            DrawSprite(g, Sprites(), RESCOM_SEB_RANK_2X, 38, y + 2,
                       {.frame = prize.Rank, .scale = 50, .anchor = Graphics::ANCHOR_CENTER});
            // Prizes whose record is a map chip are drawn as a small model, and the rest with the
            // common prize drawing.
            if (auto* chip = dynamic_cast<const MapChipData*>(&RecordOf(prize)))
                DrawScaledChipModel(g, *chip, x, y + 16, 25);
            else
                DrawGachaPrize(g, prize, x, y + 20, 0);
            g.DrawString(prize.GetName(), 112, y + 5);
            g.DrawString(fmt::to_string(count), 226, y + 5, Graphics::ANCHOR_RIGHT);
        }
        g.PopFont();
        GameView::AddTouch(g, ID_VSCROLLBAR, 232, kTop, 5, kHeight * visible, VALUE_SCROLL2,
                           TouchOption::Create({int(rows.size()), visible, VALUE_SELECT2},
                                               TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN));
    }

    int type_ = 0, count_ = 100;
    std::vector<GachaPrize> prizes_;
    bool showsAll_ = false;
};

}  // namespace

// The class is local to this file, so other code gets the page only through this function and
// knows it as a DebugPage.
std::unique_ptr<DebugPage> MakeLotteryPage() { return std::make_unique<LotteryPage>(); }

}  // namespace game
