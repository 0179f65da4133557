/*
 * Shows the jobs whose invitations are on sale, one tab per rank. Refresh collects the matching
 * jobs into jobs_, and the list, the drawing and the selection all address that vector by index,
 * so its contents and the list's count have to change together. Selecting a job leads to a diamond
 * payment that ends in Buy, or, once its purchase limit is reached, to a trade of copper coins in
 * Restock. Both ways reserve an autosave and finish with Refresh.
 */
#include <algorithm>

#include "game/common/colors.h"
#include "game/common/currency.h"
#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/gacha_prize.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/world.h"
#include "game/program/game_save.h"
#include "game/progress/terms.h"
#include "game/screens/people/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/counter.h"
#include "game/screens/shops/open.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/screens/widgets/shop_row.h"
#include "game/screens/widgets/tab_bar.h"
#include "game/screens/widgets/town_header.h"
#include "game/town/town_system.h"
#include "game/view/assistant.h"
#include "game/view/figures.h"
#include "game/view/icons.h"
#include "game/view/sprite_drawing.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

// The position in this array is the tab number, so tab 0 is rank D and tab 3 is rank A. tabs_ is
// built with four entries and has to keep the same length.
constexpr int TAB_JOB_RANK_LIST[] = {GachaPrize::RANK_D, GachaPrize::RANK_C, GachaPrize::RANK_B,
                                     GachaPrize::RANK_A};

// Sells invitations for people of rare jobs, for diamonds. Sold-out ones can be restocked for
// copper coins.
class JobShopList final : public SubForm {
  public:
    JobShopList() : SubForm({.type = TYPE_JOB_SHOP_LIST, .window = WINDOW_FULL}) {
        for (int tab = 0; tab < int(std::size(TAB_JOB_RANK_LIST)); tab++)
            names_[tab] =
                Language::LT("<0>ランク", GachaPrize::RANK_ALPHABETS[TAB_JOB_RANK_LIST[tab]]);
        // names_ is declared before tabs_, so the strings exist before the tab bar and are
        // destroyed after it.
        for (int tab = 0; tab < int(std::size(TAB_JOB_RANK_LIST)); tab++)
            tabs_.SetName(tab, names_[tab]);
    }

  private:
    int rank() const { return TAB_JOB_RANK_LIST[tabs_.current()]; }
    // The cost depends on the rank of the open tab alone, so all jobs on one tab cost the same.
    int Price() const { return JobData::CalcJobPurchaseCost(rank(), true); }

    void OnInit() override { Refresh(); }
    void OnTab(int) override {
        // Refresh comes first because the count given to Show is the size of the rebuilt jobs_.
        Refresh();
        list_.Show(int(jobs_.size()));
    }
    void OnTown() override { Refresh(); }
    void Refresh() {
        jobs_.clear();
        // A job is listed if it has a sale count, belongs to the tab's rank and meets its sale
        // condition. Sold-out jobs stay in the list, since they may be restocked. The pointers
        // lead into Data::jobData, so that table must not move its records while the screen is
        // open.
        for (JobData& job : Data::jobData)
            if (job.saleCount > 0 && job.jobRank() == rank() &&
                AppData::CheckTerm(job.saleCond, false))
                jobs_.push_back(&job);
        // False sorts before true, so jobs that can still be bought come first, and the stable
        // sort keeps the table order within both groups. With A sold out and B and C available,
        // the table order A, B, C becomes B, C, A.
        std::ranges::stable_sort(jobs_, {}, &JobData::IsBuyLimit);
        list_.SetCount(int(jobs_.size()));
        // An index chosen earlier could now mean another job, so the choice is dropped.
        list_.Deselect();
    }

    void OnSelect() override {
        auto index = list_.chosen();
        if (!index) return;
        // This refers to the record in the data table, not to a slot of jobs_. The callbacks below
        // can therefore still use it after Refresh has rebuilt the vector.
        JobData& job = *jobs_[*index];
        auto pay = [this, &job] {
            Pay({{Price(), AppData::CURRENCY_COIN, 0}}, [this, &job] { return Buy(job); });
        };
        // The question appears only if the player can afford the price. With too few diamonds,
        // payment is tried at once, and a sold-out job is either restocked or, if that is not
        // possible, ignored.
        if (!job.IsBuyLimit() && AppData::CheckCoin(Price()))
            Ask(Language::LT("ダイヤ<0>個<br>消費しますか？", Price()), pay, {},
                fmt::format("いいえ\t<pic=money>{}", Price()));
        else if (!job.IsBuyLimit())
            pay();  // it tells that there are too few
        else if (job.canRestock())
            Restock(job);
    }
    bool Buy(JobData& job) {
        // The purchase has to be counted before Refresh, which sorts by IsBuyLimit: a job that has
        // just reached its limit moves behind those still on sale.
        job.AddPurchaseCount();
        Push(CreateNewJobFind(job.id, 1));
        AppData::ReserveAutoSave();
        Refresh();
        return true;
    }
    void Restock(JobData& job) {
        // The coins come from the current town, and the empty last argument means that no goods
        // are received in return. An empty string means success; any other text is shown as the
        // reason, and the job stays as it was.
        std::string refusal =
            AppData::Trade(town(), {ItemData::CopperCoinItem(), job.restockCopperCoinCost}, {});
        if (!refusal.empty()) return Notice(refusal);
        job.Restock(Define::JOB_SHOP_RESTOCK_NUM);
        AppData::ReserveAutoSave();
        // The receipt draws through a reference to the job. That works because the job belongs to
        // the data table and not to this form.
        Push(CreateReceipt(
            [&job](Graphics& g, int x, int y) { DrawCouple(g, job, x, y + 12, 0); },
            Language::LT("<0> <1>回を<br>再入荷しました", job.name, Define::JOB_SHOP_RESTOCK_NUM)));
        Refresh();
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "");
        header_.Draw(g);
        tabs_.Draw(g, 5, 52);
        if (jobs_.empty())
            g.DrawString("現在、販売品はありません。", 120, 114, Graphics::ANCHOR_CENTER,
                         AppData::ColorBrown);
        list_.Draw(g, 9, 79, [&](int i, int x, int y) {
            // Only the chosen row receives the running counter as its frame; the others stay at
            // frame 0, so just one couple moves.
            DrawJob(g, *jobs_[i], x, y, list_.chosen() == i ? loopCounter_ : 0);
        });
        DrawAssistPopup(
            g, loopCounter_,
            list_.chosen() ? Describe(*jobs_[*list_.chosen()]) : "曜日によって職業が変わります。");
    }

    static std::string Describe(const JobData& job) {
        return fmt::format("{}<br>{}", Language::LT(job.name), Language::LT(job.explain));
    }

    static void DrawCouple(Graphics& g, const JobData& job, int x, int y, int frame) {
        DrawHuman(g, job, JobData::Man, x - 10, y, {.frame = frame});
        DrawHuman(g, job, JobData::Woman, x + 10, y, {.frame = frame});
    }
    void DrawJob(Graphics& g, const JobData& job, int x, int y, int frame) {
        // The drawing callback captures local variables by reference, so the row must be drawn
        // before this method returns.
        ShopRow row{.drawGoods = [&](Graphics& cell, int cx,
                                     int cy) { DrawCouple(cell, job, cx, cy + 14, frame); },
                    .name = Language::LT(job.name),
                    .owned = job.stock(),
                    .width = 218};
        // The row has three states: purchases left with a price in diamonds, restockable with a
        // price in copper coins, or sold out without a price. Only the last one is veiled. These
        // cases match the branches in OnSelect and should change with them.
        if (!job.IsBuyLimit()) {
            row.note = Language::LT("残り<0>", job.RestBuyCount());
            row.prices.push_back({DrawDiamond, Price(), AppData::CheckCoin(Price())});
        } else if (job.canRestock()) {
            const ItemData& copper = *ItemData::CopperCoinItem();
            row.note = Language::LT("再入荷 +<0>", Define::JOB_SHOP_RESTOCK_NUM);
            row.prices.push_back({[](Graphics& cell, int cx, int cy) { DrawCoin(cell, cx, cy); },
                                  job.restockCopperCoinCost,
                                  AppData::GetHeld(town(), copper) >= job.restockCopperCoinCost});
        } else {
            row.note = Language::LT("売り切れ");
        }
        row.veiled = job.IsBuyLimit() && !job.canRestock();
        DrawShopRow(g, x, y, row);
    }

    std::vector<JobData*> jobs_;
    std::array<std::string, std::size(TAB_JOB_RANK_LIST)> names_;
    TownHeader header_{*this, {.byKeys = true}};
    TabBar tabs_{*this, {{}, {}, {}, {}}};
    ScreenList list_{*this, {.cellW = 218, .cellH = 48, .gapY = 2, .asksTwice = true}};
};

}  // namespace

SubFormRef CreateJobShopList() { return std::make_shared<JobShopList>(); }

}  // namespace game
