/*
 * Shows the prizes of one lottery and takes payment for a single draw or a larger batch. The type
 * given at creation selects everything: the prizes, the draw counts on offer, the title and the
 * prices. A chosen cell goes to DrawLots, which first tries a ticket and then coins, and both ways
 * end in Open, which pushes the screen for the draw. Drawing only reads what OnInit has prepared,
 * so the prizes are fetched once per visit.
 */
#include <algorithm>
#include <tuple>

#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/economy/costs.h"
#include "game/economy/holdings.h"
#include "game/progress/define.h"
#include "game/progress/gacha_system.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/gacha_parts.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/town_header.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// One lottery with its prizes. The player chooses one draw or ten.
class GachaCountSelect final : public SubForm {
  public:
    explicit GachaCountSelect(GachaType type)
        : SubForm({.type = TYPE_GACHA_COUNT_SELECT, .left = SOFT_NAKAMI, .window = WINDOW_FULL}),
          type_(type) {}

  private:
    enum Button { RIGHTS };

    std::span<const GachaSystem::LotCount> Counts() const {
        return GachaSystem::DataTypeToGachaLotCount(type_);
    }

    void OnInit() override {
        prizes_ = GachaSystem::GetPossiblePrizeList(type_);
        // Sorts downwards by kind and then by rank, so prizes of one kind stand together with the
        // highest rank first. The sort is stable, so ties keep the order in which GachaSystem gave
        // them.
        std::ranges::stable_sort(prizes_, std::greater(), [](const GachaPrize& prize) {
            return std::tuple(prize.DataType, prize.Rank);
        });
        counts_.Show(int(Counts().size()));
    }
    void OnLabel() override { Push(CreateGachaPrizeList(type_)); }
    void OnButton(int) override { Push(CreateJobRecruitChanceList()); }
    void OnSelect() override {
        if (auto index = counts_.chosen()) DrawLots(Counts()[*index]);
    }

    // A ticket pays for one draw. Tickets are used before diamonds.
    void DrawLots(int count) {
        // Comes before both ways of paying, so nothing is spent on a day when the lottery is
        // closed.
        if (!GachaSystem::CanLot(type_)) return Notice("今日はお休みです。");
        // UseGachaTicket is part of the condition and spends the ticket when it succeeds. The
        // count is tested first, so a batch never reaches that call and never costs a ticket.
        if (count == GachaSystem::One &&
            AppData::UseGachaTicket(int(type_), Define::GACHA_TICKET_COST))
            return void(Open(count));
        // The friend lottery is not sold for coins. Whatever was not paid with a ticket above ends
        // here, before Pay.
        if (type_ == GachaType::Friend)
            return AppData::ExecNotEnoughEvent(AppData::CURRENCY_TICKET);
        // The price covers the whole count. Open is handed over as a callback, so the draw screen
        // belongs to the payment and is not pushed from here directly.
        Pay({{GachaSystem::GetCoinCost(type_, count), AppData::CURRENCY_COIN, 0}},
            [this, count] { return Open(count); });
    }
    bool Open(int count) {
        counts_.Show(counts_.GetCount());  // otherwise a tap too many pays for another draw
        return Push(CreateGacha(type_, count));
    }

    void OnDraw(Graphics& g) override {
        // Indexed by the value of type_, so the titles must stay in the order of the GachaType
        // values.
        constexpr const char* kTitles[] = {"職業紹介", "装備紹介", "施設紹介", "アイテム紹介",
                                           "フレンドボーナス"};
        constexpr int x = 20, y = 76, w = 200, h = 144;
        DrawWindow(g, "");
        header_.Draw(g);
        std::string held =
            fmt::format("  <pic=ticket{}>{}", int(type_), AppData::GetGachaTicketsNum(int(type_)));
        TextLayout::Draw(g, Language::LT(kTitles[size_t(type_)]) + held, 0, 52, winW_, 18,
                         AppData::ColorWhite, 0, kMiddle);
        DrawSprite(g, Sprites(), RESCOM_SEB_GACHA_PANEL, x, y);
        DrawPrizes(g, {x + 4, y + 4, w - 8, h - 22});
        g.PushFont(10);
        g.DrawString(GachaSystem::GetGachaExplainText(type_), x + w - 5, y + h - 13,
                     Graphics::ANCHOR_RIGHT, AppData::ColorBrown);
        g.PopFont();
        if (HasRankS(type_, prizes_)) DrawGachaRankSFukidashi(g, x - 14, y - 5, loopCounter_);

        int bottom = GameView::GetInstance().GetGameHeight();
        // The cells sit 8 below the panel, at 76 + 144 + 8 = 228, unless the view is too low. With
        // a height of 300 they move up to 300 - 88 = 212.
        int top = std::min(y + h + 8, bottom - 88), n = int(Counts().size());
        // Centres the row on x = 120. Each cell takes 90 plus a gap of 4, and the last gap is
        // taken off: two cells are 184 wide and start at 120 - 92 = 28. The 94 must follow cellW
        // and gapX of counts_.
        counts_.Draw(g, 120 - (94 * n - 4) / 2, top,
                     [&](int i, int cx, int cy) { DrawGachaExecButton(g, Counts()[i], cx, cy); });
        if (type_ == GachaType::Job)
            DrawButton(g, "所持数を確認", 60, top + 54, RIGHTS, {.seb = RESCOM_SEB_BUTTON_LONG});
    }

    // Draws as many prizes as fit. If there are only few, they are repeated.
    void DrawPrizes(Graphics& g, const Rect& area) const {
        constexpr int kRow = 40;
        // An empty list would make the modulo below divide by zero.
        if (prizes_.empty()) return;
        int step = GetGachaPrizeWidth(type_), columns = area.width / step;
        // This is the middle of the first prize, not its left edge, hence the extra step. With a
        // step of 60 and an area 192 wide there are 3 columns, and the offset is (192 - 180 + 60)
        // / 2 = 36.
        int left = area.x + (area.width - columns * step + step) / 2;
        // The area is 122 high, which gives 3 rows, so a step of 60 shows 9 prizes. The running
        // number i also goes to DrawGachaPrize, so neighbouring people alternate even when the
        // prizes repeat.
        for (int i = 0; i < columns * (area.height / kRow); i++)
            DrawGachaPrize(g, prizes_[i % int(prizes_.size())], left + i % columns * step,
                           area.y + i / columns * kRow + 34, loopCounter_, i);
    }
    void DrawGachaExecButton(Graphics& g, int count, int x, int y) const {
        DrawSprite(g, Sprites(), RESCOM_SEB_GACHA_BUTTON, x, y);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(Language::LT("<0>回紹介", count), x + 45, y + 15, AppData::ColorBlack,
                         kMiddle);
        TextLayout::Draw(g, GetGachaPriceText(type_, count), x, y + 24, 90, 18, AppData::ColorBlack,
                         0, kMiddle);
    }

    // Must stay declared above counts_, whose initialiser calls Counts() and so reads this field.
    GachaType type_;
    std::vector<GachaPrize> prizes_;
    TownHeader header_{*this, {.shown = false}};
    ScreenList counts_{*this,
                       {.cellW = 90,
                        .cellH = 50,
                        .gapX = 4,
                        .columns = int(Counts().size()),
                        .height = 50,
                        .asksTwice = true}};
};

}  // namespace

SubFormRef CreateGachaCountSelect(GachaType type) {
    return std::make_shared<GachaCountSelect>(type);
}

}  // namespace game
