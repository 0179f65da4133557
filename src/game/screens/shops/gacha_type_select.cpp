/*
 * Lists the lotteries, each row with a strip of prizes, the price of one draw and the tickets
 * held. OnInit decides which lotteries appear and prepares their prizes, and drawing only reads
 * the result. A chosen row is turned into its type through types_ and opens the screen where the
 * number of draws is chosen.
 */
#include <algorithm>
#include <array>

#include "base/config.h"
#include "base/list_util.h"
#include "game/common/colors.h"
#include "game/economy/holdings.h"
#include "game/progress/gacha_system.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/gacha_parts.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/view/assistant.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// The trade centre: five lotteries, each with its best prizes.
class GachaTypeSelect final : public SubForm {
  public:
    GachaTypeSelect() : SubForm({.type = TYPE_GACHA_TYPE_SELECT, .window = WINDOW_FULL}) {}

  private:
    static constexpr int kWidth = 218, kHeight = 60;

    void OnInit() override {
        for (GachaType type : GACHA_TYPES) {
            if (type == GachaType::Friend && !Config::INTERNET &&
                AppData::GetGachaTicketsNum(int(type)) == 0)
                continue;  // only friends bring tickets for it
            types_.push_back(type);
            auto& prizes = prizes_[size_t(type)];
            prizes = GachaSystem::GetPossiblePrizeList(type);
            // The highest rank comes first, because a row has room for only the first few prizes.
            std::ranges::stable_sort(prizes, std::greater(), &GachaPrize::Rank);
            hasRankS_[size_t(type)] = HasRankS(type, prizes);
            if (type == GachaType::Friend) prizes = OneOfEachKind(prizes);
        }
        list_.Show(int(types_.size()));
    }
    // Keeps the first prize of each DataType. The input must already be sorted by rank, so that
    // the first is also the best: from an S map chip, an A item and a B map chip, the S map chip
    // and the A item remain. The result is then ordered by kind.
    static std::vector<GachaPrize> OneOfEachKind(const std::vector<GachaPrize>& prizes) {
        std::vector<GachaPrize> firsts;
        for (const GachaPrize& prize : prizes)
            if (!Contains(firsts, prize.DataType, &GachaPrize::DataType)) firsts.push_back(prize);
        std::ranges::sort(firsts, {}, &GachaPrize::DataType);
        return firsts;
    }

    void OnSelect() override {
        if (auto index = list_.chosen()) Push(CreateGachaCountSelect(types_[*index]));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        g.DrawString("貿易センター", winW_ / 2, 55, Graphics::ANCHOR_CENTER, AppData::ColorWhite);
        list_.Draw(g, 9, 78, [&](int i, int x, int y) { DrawLottery(g, types_[i], x, y); });
        DrawAssistPopup(g, loopCounter_, "レアなものをゲットしましょう");
    }

    void DrawLottery(Graphics& g, GachaType type, int x, int y) {
        constexpr int kFirst = 66;
        DrawSprite(g, Sprites(), RESCOM_SEB_GACHA_ROW, x, y);
        g.ClipRect(x + 1, y + 1, kWidth - 2, kHeight - 2, true);
        const auto& prizes = prizes_[size_t(type)];
        // The strip starts 66 from the left edge, and `at` is the middle of a prize, moved back by
        // 10. With a step of 26 the first stands at x + 69.
        int step = GetGachaPrizeWidth(type), at = x + kFirst + step / 2 - 10;
        // Stops before a prize would pass the right edge. With a step of 26 the middle may be at
        // most x + 205, so six prizes fit; with a step of 60 only two do.
        for (int i = 0; i < int(prizes.size()) && at + step / 2 <= x + kWidth; i++, at += step)
            DrawGachaPrize(g, prizes[i], at, y + 39, loopCounter_, i);
        // Ends the clipping before the texts and the balloon, so only the prizes are cut at the
        // row's border.
        g.PopClip();
        TextLayout::Draw(g, GetGachaPriceText(type, GachaSystem::One), x + 5, y + 6, 52, 16,
                         AppData::ColorBrown, 0, Graphics::ANCHOR_MIDDLE);
        // Without tickets the line is left out, so no "x0" appears.
        if (int tickets = AppData::GetGachaTicketsNum(int(type)))
            TextLayout::Draw(g, Language::LT("所持x") + std::to_string(tickets), x + 5, y + 24, 52,
                             14, AppData::ColorBlue, 0, Graphics::ANCHOR_MIDDLE);
        g.PushFont(10);
        g.DrawString(GachaSystem::GetGachaExplainText(type), x + kWidth - 5, y + 46,
                     Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
        g.PopFont();
        if (hasRankS_[size_t(type)]) DrawGachaRankSFukidashi(g, x + 162, y, loopCounter_);
    }

    // Maps a row to its lottery. The two arrays below are indexed by the type and not by the row,
    // so a row number must pass through here first.
    std::vector<GachaType> types_;
    std::array<std::vector<GachaPrize>, std::size(GACHA_TYPES)> prizes_;  // best first
    // Starts as false, so a lottery that OnInit leaves out has a defined value too.
    std::array<bool, std::size(GACHA_TYPES)> hasRankS_{};
    TownHeader header_{*this, {.shown = false}};
    ScreenList list_{*this, {.cellW = kWidth, .cellH = kHeight, .gapY = 5}};
};

}  // namespace

SubFormRef CreateGachaTypeSelect() { return std::make_shared<GachaTypeSelect>(); }

}  // namespace game
