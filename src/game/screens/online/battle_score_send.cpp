/*
 * Shows the points earned today and lets the player register them in the daily ranking. A press on
 * the button passes through a chain: OnButton asks for confirmation, AskForDay fetches the
 * service's time, and Send submits the score and stores it once the service has accepted it. Each
 * step can end the chain with a notice. The tower, the button and the text about the closing time
 * are worked out anew at each draw from the save data and the clock.
 */
#include "base/calendar.h"
#include "base/compat_plugin.h"
#include "game/combat/battle_score_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/sound.h"
#include "game/ecs/world.h"
#include "game/online/game_network.h"
#include "game/online/morvo_service.h"
#include "game/program/game_save.h"
#include "game/progress/event_scripts.h"
#include "game/screens/online/battle_score_parts.h"
#include "game/screens/online/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

using AppData::Rgb;
using AppData::Saved;

// Today's score of the realm. The player can send it to the ranking.
class BattleScoreSend final : public SubForm {
  public:
    BattleScoreSend()
        : SubForm({.type = TYPE_BATTLE_SCORE_SEND, .left = SOFT_RIREKI, .window = WINDOW_NONE}) {}

  private:
    BattleScoreSystem& scores() const { return world_->system<BattleScoreSystem>(); }
    // Compares the day on which points were last added with today; on any other day the score
    // counts as 0.
    static int64_t Score() {  // the number of the last day stays until the first fight
        bool isToday = Saved(AppData::SAVEI_BATTLE_SCORE_ADD_DAY) == AppData::GetDayNumber();
        return isToday ? BattleScoreSystem::GetBattleScore() : 0;
    }
    static int64_t Registered() { return Saved(AppData::SAVEL_BATTLE_SCORE_SEND_POINT); }
    // The score must be strictly higher than the registered one: after 500 was sent, 500 is
    // refused and 501 can go. The same test guards the press and greys out the button.
    static bool CanSend() { return BattleScoreSystem::IsEnabledTime() && Score() > Registered(); }

    void OnInit() override {
        AppData::SetStartFlag(AppData::DailyRankingStart, true);
        scores().CheckRanking(true);
    }
    void OnLabel() override { Push(CreateBattleScoreHistory()); }
    // The form has a single button, so its number is ignored.
    void OnButton(int) override {
        if (CanSend()) Ask("現在のポイントを登録しますか?", [this] { AskForDay(); });
    }

    // The clock of the service decides which day it is.
    void AskForDay() {
        // Just the success of the call matters here, so the comma expression turns it into true.
        // An empty result means that it failed.
        Online(*this, Fetch<bool>([] { return MorvoService::ConnectTime(), true; }),
               [this](std::optional<bool> told) {
                   if (!told) return TellFailure();
                   // A new entry would replace yesterday's, and with it the prize.
                   scores().IsResultDue() ? scores().CheckRanking(true) : Send();
               });
    }
    // Score and day are read once and captured by value. What is stored on success is therefore
    // exactly what was sent, even if the score or the day changes while the answer is on its way.
    void Send() {
        int64_t score = Score();
        int day = AppData::GetDayNumber();
        // The time fetched just before may have moved the clock to a new day, and then the points
        // belong to the old one. They are reset and not sent.
        if (Saved(AppData::SAVEI_BATTLE_SCORE_ADD_DAY) != day) {  // it has changed
            BattleScoreSystem::ResetBattleScore();
            return Notice("日付が変わりました。<br>今日の討伐はこれからです");
        }
        Online(*this, GameNetwork::SendBattleRanking(score, day),
               [=, this](std::optional<bool> done) {
                   // No answer and a refusal are treated alike, and the save data stays untouched
                   // in both cases.
                   if (!done.value_or(false)) return TellFailure();
                   Saved(AppData::SAVEL_BATTLE_SCORE_SEND_POINT) = score;
                   Saved(AppData::SAVEI_BATTLE_SCORE_SEND_DAY) = day;
                   scores().AddBattleScoreLog(day, score);
                   // Comes after the new values and the log entry are in place, so the save
                   // includes them.
                   AppData::ReserveAutoSave();
                   AppData::PlaySe(AppData::RESSOUND_SND_SE01);
                   Notice("登録しました。<br>結果は明日は発表されます");
               });
    }
    void TellFailure() { Notice(Http::GetErrorText()); }

    void OnDraw(Graphics& g) override {
        DrawWindow(g, "本日のスコア");
        ResourceManager& scenes = Sprites(AppData::RSRES_EVENT);
        g.DrawImage(scenes.GetImage(RESEVENT_IMG_SKY), 4, 31, 20, 80, 228, 150);
        g.DrawImage(scenes.GetImage(RESEVENT_IMG_HARBOUR), 4, 50, 20, 30, 228, 130);
        DrawScoreTower(
            g,
            {.x = 72, .y = 56, .label = "本日のポイント", .score = Score(), .frame = loopCounter_});
        DrawHint(g);
        DrawEntry(g);
        // The day changes everywhere at the same moment, which is midnight in Japan.
        int64_t midnight = AppData::GetDateForDayNumber(AppData::GetDayNumber()) * 1000;
        // Shows that moment in the player's own time, such as 10:00 in New York in winter. The
        // offset is asked for this very moment, so summer time is taken into account.
        JCalendar change(midnight, CompatPlugin::GetLocalOffset(midnight));
        std::string hour = std::to_string(change.Get(JCalendar::HOUR_OF_DAY));
        // The Japanese text gives the bare hour; other languages add the minutes, since some
        // offsets are not whole hours.
        if (!Language::Japanese()) hour += change.ToString(":mm");  // 20:30 in India
        g.PushFont(10);
        g.DrawString(Language::LT("<0>時前後の10分間は登録できません", hour), 118, 216,
                     Graphics::ANCHOR_CENTER, AppData::ColorBrown);
        g.PopFont();
    }
    void DrawHint(Graphics& g) const {
        constexpr int kTurns = 100;
        DrawBox(g, 18, 32, 200, 54,
                {Rgb(121, 73, 29), Rgb(187, 119, 35), Rgb(234, 173, 25), Rgb(255, 203, 78)});
        g.PushFont(10);
        // The two hints take turns, each for 100 counts of loopCounter_: 0 to 99 shows the first,
        // 100 to 199 the second. Adjacent literals are joined, so the break tag split over two
        // lines stays whole.
        TextLayout::Draw(g,
                         Language::LT(loopCounter_ / kTurns % 2 == 0
                                          ? "ﾊﾞﾄﾙﾎﾟｲﾝﾄを1日1回登録して<br>ﾗﾝｷﾝｸﾞ上位を目指そう!<br>"
                                            "ﾓﾝｽﾀｰを倒すとﾎﾟｲﾝﾄが貯まるよ!<br>"
                                            "※結果発表は、翌日になります。"
                                          : "ﾀﾞﾒｰｼﾞを与えるとﾎﾟｲﾝﾄUP<br>ﾀﾞﾒｰｼﾞを受けるとﾎﾟｲﾝﾄDown<"
                                            "br>うまく戦って高得点を目指そう<br>"
                                            "翌日に報酬をもらってね"),
                         21, 34, 194, 50, AppData::ColorDarkGray, 2, kMiddle);
        g.PopFont();
    }
    // Without points there is a text and no button. After an entry today the registered score
    // stands beside the button for sending again; otherwise there is just the button for the first
    // entry. A button that cannot be used stays visible but disabled.
    void DrawEntry(Graphics& g) const {
        constexpr int kY = 187;
        if (Score() <= 0) {
            g.DrawString(Language::LT("本日はまだポイントを獲得していません"), 118, 198, kMiddle,
                         AppData::ColorBlack);
        } else if (BattleScoreSystem::IsSentBattleScoreToday()) {
            g.DrawString(Language::LT("登録済 : <0>", AppData::Comma(Registered())), 14, kY + 6,
                         Graphics::ANCHOR_LEFT, AppData::ColorBrown);
            DrawButton(g, "再登録する", 124, kY, 0, {.enabled = CanSend()});
        } else {
            DrawButton(g, "送信する", 69, kY, 0, {.enabled = CanSend()});
        }
    }
};

}  // namespace

SubFormRef CreateBattleScoreRankingSend() { return std::make_shared<BattleScoreSend>(); }

}  // namespace game
