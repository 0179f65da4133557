/*
 * Shows the scores the player has sent on earlier days with the place each one reached, below the
 * best place and the best score. The log is read once in OnInit and the list is told its length;
 * drawing then looks up each row in logs_ by index. The best values come straight from the save
 * data, where anything below 1 counts as not registered.
 */
#include "game/combat/battle_score_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/ecs/world.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/screen_list.h"
#include "game/view/library_texts.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "language/language.h"

namespace game {
namespace {

using AppData::Comma;
using AppData::Saved;

// The scores of past days, and the best one.
class BattleScoreHistory final : public SubForm {
  public:
    BattleScoreHistory() : SubForm({.type = TYPE_BATTLE_SCORE_HISTORY, .offsetY = 13}) {}

  private:
    void OnInit() override {
        logs_ = world_->system<BattleScoreSystem>().GetBattleScoreLog();
        // The list works with the count alone, so logs_ must not shrink afterwards without another
        // Show.
        list_.Show(int(logs_.size()));
    }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "過去のスコア", CLOSE_BUTTON);
        DrawBox(g, 13, 47, 210, 164, {AppData::Rgb(214, 155, 86), AppData::Rgb(255, 248, 234)});
        int place = Saved(AppData::SAVEI_BEST_BATTLE_SCORE_RANK);
        int64_t score = Saved(AppData::SAVEL_BEST_BATTLE_SCORE_POINT);
        std::string none = Language::LT("未登録");
        DrawBest(g, 14, "最高", place < 1 ? none : Language::LT("<0>位", Comma(place)));
        DrawBest(g, 112, "ﾊｲｽｺｱ", score < 1 ? none : Comma(score));
        if (logs_.empty())
            g.DrawString(Language::LT("送信済のハイスコアはありません"), 118, 120, kMiddle,
                         AppData::ColorBlack);
        g.PushFont(10);
        list_.Draw(g, 14, 48, [&](int i, int x, int y) { DrawLog(g, logs_[i], x, y); });
        g.PopFont();
    }
    // The value starts 6 pixels after the measured label, so a longer translation pushes it along
    // and is not overlapped.
    static void DrawBest(Graphics& g, int x, std::string_view label, std::string_view value) {
        std::string name = Language::LT(label);
        g.DrawString(name, x, 31, Graphics::ANCHOR_LEFT, AppData::DEF_COLOR_DARK_BLUE);
        g.DrawString(value, x + g.StringWidth(name) + 6, 31, Graphics::ANCHOR_LEFT,
                     AppData::ColorBlack);
    }
    // Without a place of 1 or better the entry's day decides: today's is still waiting for the
    // result, and an older one has expired and shows its raw rank in brackets. With rank 0 on day
    // 100 and today being 103, the text ends in "(0)". A day after today gives an empty text.
    static std::string PlaceOf(const BattleScoreLog& log) {
        if (log.rank >= 1) return Language::LT("<0>位", Comma(log.rank));
        int today = AppData::GetDayNumber();
        return log.entryDayNumber == today ? Language::LT("結果発表待ち")
               : log.entryDayNumber < today
                   ? Language::LT("期限切れ") + fmt::format("({})", log.rank)
                   : "";
    }
    static void DrawLog(Graphics& g, const BattleScoreLog& log, int x, int y) {
        constexpr int kNoon = 43'200;  // at noon UTC the date is the same almost everywhere
        // The sum is in seconds, and the factor turns it into the milliseconds that the formatter
        // takes.
        int64_t day = 1000 * (AppData::GetDateForDayNumber(log.entryDayNumber) + kNoon);
        g.SetColor(AppData::ColorBlack);
        g.DrawString(Language::LT("登録 <0>", Lib::FormatDateString(day, "MM/dd")), x + 6, y + 3);
        g.DrawString(PlaceOf(log), x + 100, y + 3, Graphics::ANCHOR_CENTER);
        g.DrawString(Comma(log.point) + "pt", x + 198, y + 3, Graphics::ANCHOR_RIGHT);
        g.SetColor(AppData::Rgb(233, 217, 150));
        // The line lies at the end of the 16 pixel cell, in the gap of one pixel before the next
        // row.
        g.FillRect(x, y + 16, 207, 1);
    }

    List<BattleScoreLog> logs_;
    // A row takes 17 pixels with its gap, so nine whole rows and part of a tenth are visible.
    ScreenList list_{*this, {.cellW = 208, .cellH = 16, .gapY = 1, .height = 162}};
};

}  // namespace

SubFormRef CreateBattleScoreHistory() { return std::make_shared<BattleScoreHistory>(); }

}  // namespace game
