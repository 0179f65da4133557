/*
 * Lists the player's arena matches, newest first, on three pages that share one list. Refresh
 * copies the logs of the current page into logs_ and tells list_ how many rows there are; drawing
 * and selecting then use a row number directly as an index into logs_. It runs on opening, on a
 * page turn and after a revenge screen has ended, so rows and entries stay in step. The totals
 * above the list come from saved counters, not from the rows.
 */
#include <algorithm>

#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/job_data.h"
#include "game/ecs/world.h"
#include "game/progress/pvp_battle_system.h"
#include "game/screens/online/behind_service.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/screens/widgets/list_box.h"
#include "game/screens/widgets/resident_boxes.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/figures.h"
#include "game/view/library_texts.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Saved;
using MatchLog = PvPBattleSystem::MatchLog;

// The list of matches against other players. After a defeat the player can take revenge on the
// attacker for one day.
class ArenaHistory final : public SubForm {
  public:
    // The page also serves as an index into the titles and is not checked here, so it must be 0 to
    // 2. ArenaResultPoint passes 1 and so opens the list on the matches in which the player was
    // attacked.
    explicit ArenaHistory(int page)
        : SubForm({.type = TYPE_ARENA_HISTORY, .offsetY = 13}), page_(page) {}

  private:
    enum Page { ALL, DEFENCES, ATTACKS, PAGES };

    void OnInit() override { Refresh(); }
    void Refresh() {
        const auto& arena = world_->system<PvPBattleSystem>();
        // Without this, every page turn would append to the entries of the page before.
        logs_.clear();
        auto add = [&](MatchLog type) {
            std::ranges::copy(arena.GetPvPLogData(type), std::back_inserter(logs_));
        };
        // Each test excludes the opposite page, so ALL passes both and collects both logs.
        if (page_ != ATTACKS) add(MatchLog::Defence);
        if (page_ != DEFENCES) add(MatchLog::Offence);
        // Greater timestamps come first. The sort is stable, so a defence stays ahead of an attack
        // with the same timestamp and equal rows do not trade places from one refresh to the next.
        std::ranges::stable_sort(logs_, std::greater(), &BattleLog::timestamp_);
        list_.Show(int(logs_.size()));
    }
    void OnTurn(int pages) override {
        // PAGES is added so that turning back from the first page does not give a negative
        // remainder: (0 - 1 + 3) % 3 is 2, the attacks.
        page_ = (page_ + pages + PAGES) % PAGES;
        Refresh();
    }

    // Revenge needs a match in which the player was attacked, a result of 0 and at least one full
    // second left. DrawLog uses the same test for the button, so an expired entry loses its button
    // and its reaction to a tap together.
    static bool CanAvenge(const BattleLog& log) {
        constexpr int kSecond = 1000;
        return log.type_ == BattleLog::Defence && log.result_ == 0 &&
               log.GetRevangeRemainTime() >= kSecond;
    }
    // The player may have taken revenge after the list was made.
    void OnSelect() override {
        if (!list_.chosen()) return;
        const BattleLog& log = logs_[*list_.chosen()];
        // The callback takes a copy of the id, because log refers into logs_, and Refresh empties
        // that list once the awaited screen ends.
        if (CanAvenge(log) && world_->system<PvPBattleSystem>().IsRevengeTarget(log.vsFriendid_))
            Await(BehindService([id = log.vsFriendid_] { return CreateTargetArena(id); }),
                  [this](SubForm&) { Refresh(); });
    }

    std::string Record() const {
        using namespace AppData;
        // With 3 wins and 2 losses in defence and 5 wins and 4 losses in attack, ALL reads 14
        // matches, 8 wins, 6 losses, and DEFENCES reads 5, 3 and 2. The sums can exceed the number
        // of rows, since the logs are limited and the counters are separate.
        int wins = 0, losses = 0;
        if (page_ != ATTACKS)
            wins += Saved(SAVEI_PVP_DEF_WIN_COUNT), losses += Saved(SAVEI_PVP_DEF_LOSE_COUNT);
        if (page_ != DEFENCES)
            wins += Saved(SAVEI_PVP_ATK_WIN_COUNT), losses += Saved(SAVEI_PVP_ATK_LOSE_COUNT);
        return Language::LT("<0>戦<1>勝<2>敗", wins + losses, wins, losses);
    }
    void OnDraw(Graphics& g) override {
        constexpr const char* kTitles[] = {"全ての戦績", "挑まれた戦績", "挑んだ戦績"};
        DrawWindow(g, "対戦履歴");
        DrawTurnArrows(g, 22, 214, 14, loopCounter_);
        g.SetColor(AppData::ColorBlack);
        g.DrawString(Language::LT(kTitles[page_]), 12, 31);
        g.DrawString(Record(), 224, 31, Graphics::ANCHOR_RIGHT);
        DrawBox(g, 11, 45, 214, 148, {AppData::Rgb(204, 151, 87), AppData::Rgb(251, 244, 198)});
        if (logs_.empty())
            g.DrawString(Language::LT("対戦履歴はありません。"), 118, 115, kMiddle,
                         AppData::ColorRed);
        list_.Draw(g, 14, 47, [&](int index, int x, int y) { DrawLog(g, logs_[index], x, y); });
        g.DrawString(Language::LT("履歴は最大<0>件までです", PvPBattleSystem::MATCHLOGLIMITS), 118,
                     201, kMiddle, AppData::ColorBlack);
    }
    void DrawLog(Graphics& g, const BattleLog& log, int x, int y) const {
        const BattleLog::BattleLogInfo& other = log.vsBattleInfo_;
        constexpr int kName = 96;  // up to the date
        std::string name = Shorten(g.GetFont(), other.name_, kName);
        DrawHumanListBox(
            g, x, y,
            {.name = name, .rank = other.rank_, .drawFigure = [&](Graphics& g, int x, int y) {
                 DrawHuman(
                     g, Data::jobData.Get(other.owerJobId_), other.gender_, x, y,
                     {.frame = loopCounter_, .weaponId = other.weapon_, .shieldId = other.shild_});
             }});
        g.PushFont(10);
        g.DrawString(Lib::FormatDateString(log.timestamp_, "MM/dd HH:mm"), x + 202, y + 8,
                     Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
        // Any result other than 1 is drawn as a defeat, while CanAvenge asks for exactly 0.
        bool won = log.result_ == 1;
        g.DrawString(Language::LT(won ? "◎勝利" : "×敗北"), x + 38, y + 26, Graphics::ANCHOR_LEFT,
                     won ? AppData::DEF_COLOR_BLUE : AppData::DEF_COLOR_RED2);
        if (CanAvenge(log)) {
            constexpr int kMinute = 60'000;
            // The remaining time is in milliseconds and is rounded down to minutes: 5,430,000
            // gives 90, shown as 1 hour 30 minutes. In the last minute it shows 0 and 0, with the
            // button still there until less than a second is left.
            int minutes = int(log.GetRevangeRemainTime() / kMinute);
            g.DrawString(Language::LT("あと<0>時間<1>分", minutes / 60, minutes % 60), x + 140,
                         y + 26, Graphics::ANCHOR_RIGHT, AppData::ColorBlack);
            DrawRequestButton(g, "リベンジ", x + 148, y + 22);
        }
        g.PopFont();
    }

    int page_;
    List<BattleLog> logs_;
    ScreenList list_{
        *this,
        {.cellW = HUMAN_LIST_BOX_CHIP_W, .cellH = HUMAN_LIST_BOX_CHIP_H, .gapY = 1, .height = 145}};
};

}  // namespace

SubFormRef CreateArenaHistory(int page) { return std::make_shared<ArenaHistory>(page); }

}  // namespace game
