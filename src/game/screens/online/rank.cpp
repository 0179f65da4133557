/*
 * Registers the player's high score and shows his places and the ranking, page by page. OnInit
 * sends the score and fills `own_` and `changes_`, which the top page draws. Buttons, keys and
 * labels all lead to OnButton, the one place that requests a page of the ranking; it enters
 * STATE_RANK only when the answer is there. From the other states, back leads to the top page, and
 * from there it closes the form.
 */
#include <array>

#include "base/string_util.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/connect_form.h"
#include "game/common/number_text.h"
#include "game/common/save_keys.h"
#include "game/common/system_save.h"
#include "game/online/morvo_service.h"
#include "game/screens/online/hidden_screens.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "io/checksum.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

// The values are positions in the answer to a registration and also the period number in a request
// for a page. MYRANK_END is the count.
enum { MYRANK_TODAY, MYRANK_WEEK, MYRANK_MONTH, MYRANK_ALL, MYRANK_END };  // order of the service
struct Period {
    const char* name;
    int number;
    AppData::SysSaveLong saved;  // stores the last place that the player has seen
};
// The position in this table is what `period_`, `changes_` and the buttons use; `number` is what
// the service uses. The all-time row, for example, has position 1 but number 3.
constexpr Period kPeriods[] = {{"1週間", MYRANK_WEEK, AppData::SYSSAVEL_WEEK_RANK},
                               {"歴代", MYRANK_ALL, AppData::SYSSAVEL_ALL_RANK}};

constexpr int kList = 0;  // the only list

struct Place {
    // `of` is the number of places in total; 0 means that no place is known, and PlaceText then
    // prints dashes.
    int64_t place = 0, of = 0;
};
struct Registration {
    std::array<Place, MYRANK_END> places;
    int64_t best = 0;  // the best score that the service knows
};
// The first line of the answer has a "place|total" pair for each period, the second the best
// score. "5|90,12|300,40|900,77|5000" followed by "1200" gives place 12 of 300 for the week and a
// best score of 1200.
Fetch<Registration> RegisterScore(int64_t score) {
    return [score] {
        List<std::string> lines =
            StringUtil::Split(MorvoService::ConnectRegistScore(kList, score), "\n");
        List<std::string> fields = StringUtil::Split(lines[0], ",");
        Registration answer{.best = ParseLong(lines[1])};
        for (int i = 0; i < MYRANK_END; i++) {
            List<std::string> place = StringUtil::Split(fields[i], "|");
            answer.places[i] = {ParseLong(place[0]), ParseLong(place[1])};
        }
        return answer;
    };
}

struct Page {
    struct Row {
        int64_t place, score;
        std::string name;
    };
    // Pages count from 0. -1 in `next` means that no page follows.
    int number = 0, next = -1;
    List<Row> rows;
};
// The first line holds the page and its successor, the second the rows: "0,1" followed by
// "1|5000|…" is page 0, followed by page 1, with 5000 points in first place.
Fetch<Page> AskForPage(int period, int page) {
    return [period, page] {
        List<std::string> lines =
            StringUtil::Split(MorvoService::ConnectRanking(kList, period, page), "\n");
        List<std::string> pages = StringUtil::Split(lines[0], ",");
        Page answer{ParseInt(pages[0]), ParseInt(pages[1]), {}};
        for (const std::string& row : StringUtil::Split(lines[1], ",")) {
            // A page without places has an empty second line, which must not be taken for a row.
            if (row.empty()) continue;
            List<std::string> fields = StringUtil::Split(row, "|");
            // The name comes in Base64, whose characters include neither "|" nor ",", so no name
            // can break up the row.
            Bytes name = Base64::Decode(fields[2]);
            answer.rows.push_back(
                {ParseLong(fields[0]), ParseLong(fields[1]), {name.begin(), name.end()}});
        }
        return answer;
    };
}

class RankForm final : public SubForm {
  public:
    explicit RankForm(RankState state) : state_(state) {}

  private:
    // FIRST_PERIOD must stay last: a button from there on carries a position in kPeriods, so
    // FIRST_PERIOD + 1 is the second period.
    enum Button { PERIOD, BEFORE, NEXT, FIRST_PERIOD };

    void OnInit() override {
        // This state has nothing to draw until a page has arrived, so the first one is requested
        // at once.
        if (state_ == STATE_RANK) OnButton(FIRST_PERIOD);
        // Without a score there is nothing to register; `own_` keeps its zeros and the places
        // appear as dashes.
        if (AppData::GetHighScore() <= 0) return;
        Online(*this, RegisterScore(AppData::GetHighScore()), [this](auto answer) {
            if (!answer) return Notice(Http::GetErrorText());
            own_ = *answer;
            for (size_t i = 0; i < std::size(kPeriods); i++) {
                // A reference into the saved values, so the assignment at the end of the loop body
                // stores the new place.
                int64_t& seen = AppData::Saved(kPeriods[i].saved);
                int64_t now = own_.places[kPeriods[i].number].place;
                // A smaller place is better, hence old minus new: from 20 to 15 gives 5, from 15
                // to 20 gives -5. A saved 0 means that no place was seen before, so no change is
                // shown. This must come before `seen` is overwritten.
                changes_[i] = seen == 0 ? 0 : seen - now;
                seen = now;
            }
            AppData::Saved(AppData::SYSSAVEL_NET_HIGHSCORE) = own_.best;
            // The service can know a better score than this device. It is taken over with a label
            // in place of a name, which DrawTop looks for.
            if (own_.best > AppData::GetHighScore()) {  // from an earlier installation
                AppData::SetHighScore(own_.best);
                AppData::Saved(AppData::SYSSAVES_HIGHSCORE_NAME) = "[以前のスコア]";
            }
            AppData::SaveSystemLater();
        });
    }
    // The first label names the period that OnLabel would switch to, not the one shown. It is
    // derived from `period_`, which must therefore be set before the call.
    void ChangeState(RankState state) {
        state_ = state;
        SetSoftLabel(state != STATE_RANK ? SOFT_NONE
                     : period_ == 0      ? SOFT_REKIDAI
                                         : SOFT_WEEK,
                     SOFT_MODORU);
    }
    void OnBack() override { state_ == STATE_TOP ? void(Pop()) : ChangeState(STATE_TOP); }
    void OnLabel() override {
        if (state_ == STATE_RANK) OnButton(PERIOD);
    }
    void OnSelect() override {
        if (state_ == STATE_TOP) OnButton(FIRST_PERIOD);
    }
    void OnUpdate() override {
        // Up and down turn pages only while the list is shown.
        if (state_ != STATE_RANK) return;
        if (canvas_->CheckKeyPulse(KEY_UP)) OnButton(BEFORE);
        if (canvas_->CheckKeyPulse(KEY_DOWN)) OnButton(NEXT);
    }
    void OnButton(int button) override {
        // Three cases: a period button names its period, PERIOD takes the next one and wraps
        // around, (1 + 1) % 2 = 0, and the arrows keep the current one.
        size_t period = button >= FIRST_PERIOD ? size_t(button - FIRST_PERIOD)
                        : button == PERIOD     ? (period_ + 1) % std::size(kPeriods)
                                               : period_;
        // A new period starts at page 0.
        int page = button == NEXT ? page_.next : button == BEFORE ? page_.number - 1 : 0;
        // Catches both ends: NEXT gives -1 on the last page, and BEFORE on page 0 gives 0 - 1.
        if (page < 0) return;
        Online(*this, AskForPage(kPeriods[period].number, page), [this, period](auto answer) {
            if (!answer) return Notice(Http::GetErrorText());
            // Period and page change together and only on success. After a failed request the old
            // list stays under its matching title.
            period_ = period;
            page_ = *answer;
            ChangeState(STATE_RANK);
        });
    }

    void OnDraw(Graphics& g) override {
        std::string period = Language::LT(kPeriods[period_].name);
        bool isOwn = state_ == STATE_RANK_MENU || state_ == STATE_MY_RANK;
        DrawWindow(g,
                   state_ == STATE_RANK ? Language::LT("<0>のﾗﾝｷﾝｸﾞ", period)
                   : isOwn              ? "現在のﾌﾟﾚｲﾎﾟｲﾝﾄ"
                                        : "ランキング",
                   CLOSE_BUTTON);
        switch (state_) {
            case STATE_TOP:
                return DrawTop(g);
            case STATE_RANK_MENU:
                return DrawPeriods(g);
            case STATE_RANK:
                return DrawList(g);
            case STATE_MY_RANK:
                return DrawOwn(g);
        }
    }
    void DrawTop(Graphics& g) const {
        int64_t score = AppData::GetHighScore();
        const std::string& from = AppData::Saved(AppData::SYSSAVES_HIGHSCORE_NAME);
        // The score counts as registered once the service's best, saved by OnInit, has reached it.
        if (AppData::Saved(AppData::SYSSAVEL_NET_HIGHSCORE) < score)
            g.DrawString("(未登録)", 120, 33, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
        else if (score == 0 || from == "[以前のスコア]")
            g.DrawString(from, 120, 33, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
        g.DrawRect(26, 49, 188, 26, AppData::Rgb(223, 220, 220));
        g.DrawString("ﾊｲｽｺｱ", 58, 56, Graphics::ANCHOR_LEFT, AppData::Rgb(60, 100, 200));
        g.DrawString(Language::LT("<0>pt", AppData::Comma(score)), 186, 57, Graphics::ANCHOR_RIGHT,
                     AppData::Rgb(200, 100, 60));
        g.DrawString("順位", 120, 83, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
        g.DrawLine(28, 101, 212, 101, 1, kBlue);
        for (size_t i = 0; i < std::size(kPeriods); i++) {
            auto y = float(107 + 34 * i);
            g.DrawString(kPeriods[i].name, 33, y, Graphics::ANCHOR_LEFT, kBlue);
            g.DrawString(PlaceText(i), 142, y, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
            // 0 stands for no change as well as for a first visit, and neither gets a line.
            if (changes_[i] == 0) continue;
            bool up = changes_[i] > 0;
            g.DrawString(Language::LT(up ? "前回から <0> ｱｯﾌﾟ!" : "前回から <0> ﾀﾞｳﾝ!",
                                      std::abs(changes_[i])),
                         212, y + 17, Graphics::ANCHOR_RIGHT,
                         up ? AppData::ColorBlue : AppData::ColorRed);
        }
        DrawButton(g, "ランキングを表示", 14, 184, FIRST_PERIOD,
                   {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
    }
    static void DrawPeriods(Graphics& g) {
        g.DrawString("いつのﾗﾝｷﾝｸﾞを見ますか？", 120, 90, Graphics::ANCHOR_CENTER,
                     AppData::Rgb(0, 0, 60));
        for (size_t i = 0; i < std::size(kPeriods); i++)
            DrawButton(g, kPeriods[i].name, 70, 120 + 34 * int(i), FIRST_PERIOD + int(i));
    }
    void DrawOwn(Graphics& g) const {
        g.DrawString("順位", 120, 66, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
        g.DrawLine(43, 84, 196, 84, 1, kBlue);
        for (size_t i = 0; i < std::size(kPeriods); i++) {
            auto y = float(92 + 26 * i);
            g.DrawString(kPeriods[i].name, 106, y, Graphics::ANCHOR_RIGHT, kBlue);
            g.DrawString(PlaceText(i), 158, y, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
        }
    }
    std::string PlaceText(size_t period) const {
        // `places` is ordered like the service's periods, so the position must first be turned
        // into the number.
        const Place& place = own_.places[kPeriods[period].number];
        return place.of ? Language::LT("<0>位/<1>位", place.place, place.of)
                        : Language::LT("<0>位/<1>位", "---", "---");
    }
    void DrawList(Graphics& g) const {
        int y = 52;
        for (const Page::Row& row : page_.rows) {
            // The mark goes by the score, since a row carries no number of a player.
            if (row.score == AppData::GetHighScore())
                g.FillRect(18, y - 1, 204, 13, AppData::Rgb(255, 187, 76));
            std::string place = Language::LT("<0>位", row.place);
            g.DrawString(place, 20, y, Graphics::ANCHOR_LEFT, AppData::DEF_COLOR_RED);
            // The name starts behind the measured width of the place, so it moves to the right as
            // the number gets longer.
            g.DrawString(row.name, 20 + g.StringWidth(place + " "), y, Graphics::ANCHOR_LEFT,
                         kBlue);
            g.DrawString(Language::LT("<0>pt", AppData::Comma(row.score)), 220, y,
                         Graphics::ANCHOR_RIGHT, AppData::DEF_COLOR_BLACK);
            y += 13;
        }
        // The arrows appear under the same conditions under which OnButton accepts them, so no
        // arrow is shown that would do nothing.
        if (page_.number > 0) DrawArrow(g, 40, 190, false, BEFORE, loopCounter_);
        if (page_.next != -1) DrawArrow(g, 196, 190, true, NEXT, loopCounter_);
    }

    static constexpr int32_t kBlue = AppData::Rgb(0, 90, 255);
    Registration own_;
    int64_t changes_[std::size(kPeriods)] = {};  // since the last visit; above 0: better
    Page page_;
    // Position in kPeriods, not the number of the service.
    size_t period_ = 0;
    RankState state_;
};

}  // namespace

SubFormRef CreateRank(RankState state) { return std::make_shared<RankForm>(state); }

}  // namespace game
