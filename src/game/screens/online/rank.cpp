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
#include "game/screens/online/late_forms.h"
#include "game/screens/sub_form.h"
#include "game/screens/widgets/buttons.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "io/checksum.h"
#include "language/language.h"
#include "service/http.h"

namespace game {
namespace {

enum { MYRANK_TODAY, MYRANK_WEEK, MYRANK_MONTH, MYRANK_ALL, MYRANK_END };  // order of the service
struct Period {
    const char* name;
    int number;
    AppData::SysSaveLong saved;  // stores the last place that the player has seen
};
constexpr Period kPeriods[] = {{"1週間", MYRANK_WEEK, AppData::SYSSAVEL_WEEK_RANK},
                               {"歴代", MYRANK_ALL, AppData::SYSSAVEL_ALL_RANK}};

constexpr int kList = 0;  // the only list

struct Place {
    int64_t place = 0, of = 0;
};
struct Registration {
    std::array<Place, MYRANK_END> places;
    int64_t best = 0;  // the best score that the service knows
};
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
    int number = 0, next = -1;
    List<Row> rows;
};
Fetch<Page> AskForPage(int period, int page) {
    return [period, page] {
        List<std::string> lines =
            StringUtil::Split(MorvoService::ConnectRanking(kList, period, page), "\n");
        List<std::string> pages = StringUtil::Split(lines[0], ",");
        Page answer{ParseInt(pages[0]), ParseInt(pages[1]), {}};
        for (const std::string& row : StringUtil::Split(lines[1], ",")) {
            if (row.empty()) continue;
            List<std::string> fields = StringUtil::Split(row, "|");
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
    enum Button { LIST, PERIOD, BEFORE, NEXT, FIRST_PERIOD };

    void OnInit() override {
        if (state_ == STATE_RANK) OnButton(LIST);
        if (AppData::GetHighScore() <= 0) return;
        Online(*this, RegisterScore(AppData::GetHighScore()), [this](auto answer) {
            if (!answer) return Notice(Http::GetErrorText());
            own_ = *answer;
            for (size_t i = 0; i < std::size(kPeriods); i++) {
                int64_t& seen = AppData::Saved(kPeriods[i].saved);
                int64_t now = own_.places[kPeriods[i].number].place;
                changes_[i] = seen == 0 ? 0 : seen - now;
                seen = now;
            }
            AppData::Saved(AppData::SYSSAVEL_NET_HIGHSCORE) = own_.best;
            if (own_.best > AppData::GetHighScore()) {  // from an earlier installation
                AppData::SetHighScore(own_.best);
                AppData::Saved(AppData::SYSSAVES_HIGHSCORE_NAME) = "[以前のスコア]";
            }
            AppData::SaveSystemLater();
        });
    }
    void OnBack() override { state_ == STATE_TOP ? void(Pop()) : void(state_ = STATE_TOP); }
    void OnButton(int button) override {
        size_t period = button >= FIRST_PERIOD ? size_t(button - FIRST_PERIOD)
                        : button == PERIOD     ? (period_ + 1) % std::size(kPeriods)
                                               : period_;
        int page = button == NEXT ? page_.next : button == BEFORE ? page_.number - 1 : 0;
        if (page < 0) return;
        Online(*this, AskForPage(kPeriods[period].number, page), [this, period](auto answer) {
            if (!answer) return Notice(Http::GetErrorText());
            period_ = period;
            page_ = *answer;
            state_ = STATE_RANK;
        });
    }

    void OnDraw(Graphics& g) override {
        std::string period = Language::LT(kPeriods[period_].name);
        DrawWindow(g, state_ == STATE_RANK ? Language::LT("<0>のﾗﾝｷﾝｸﾞ", period) : "ランキング",
                   CLOSE_BUTTON);
        switch (state_) {
            case STATE_TOP:
                DrawScore(g);
                DrawOwn(g);
                return DrawButton(g, "ランキングを表示", 14, 160, LIST,
                                  {.seb = RESCOM_SEB_BUTTON_WIDE, .width = 208});
            case STATE_RANK_MENU:
                return DrawPeriods(g);
            case STATE_RANK:
                return DrawList(g);
            case STATE_MY_RANK:
                return DrawOwn(g);
        }
    }
    static void DrawScore(Graphics& g) {
        int64_t score = AppData::GetHighScore();
        g.SetColor(AppData::ColorBlack);
        g.DrawString("ﾊｲｽｺｱ", 24, 36);
        g.DrawString(Language::LT("<0>pt", AppData::Comma(score)), 212, 36, Graphics::ANCHOR_RIGHT);
        const std::string& from = AppData::Saved(AppData::SYSSAVES_HIGHSCORE_NAME);
        if (AppData::Saved(AppData::SYSSAVEL_NET_HIGHSCORE) < score)
            g.DrawString("(未登録)", 212, 50, Graphics::ANCHOR_RIGHT);
        else if (score == 0 || from == "[以前のスコア]")
            g.DrawString(from, 212, 50, Graphics::ANCHOR_RIGHT);
    }
    static void DrawPeriods(Graphics& g) {
        g.SetColor(AppData::ColorBlack);
        g.DrawString("いつのﾗﾝｷﾝｸﾞを見ますか？", 120, 60, kMiddle);
        for (size_t i = 0; i < std::size(kPeriods); i++)
            DrawButton(g, kPeriods[i].name, 70, 90 + 34 * int(i), FIRST_PERIOD + int(i));
    }
    void DrawOwn(Graphics& g) const {
        for (size_t i = 0; i < std::size(kPeriods); i++) {
            auto y = float(70 + 34 * i);
            const Place& place = own_.places[kPeriods[i].number];
            g.SetColor(AppData::ColorBlack);
            g.DrawString(kPeriods[i].name, 24, y);
            g.DrawString(place.of ? Language::LT("<0>位/<1>位", place.place, place.of) : "---", 212,
                         y, Graphics::ANCHOR_RIGHT);
            if (changes_[i] == 0) continue;
            bool up = changes_[i] > 0;
            g.DrawString(Language::LT(up ? "前回から <0> ｱｯﾌﾟ!" : "前回から <0> ﾀﾞｳﾝ!",
                                      std::abs(changes_[i])),
                         212, y + 14, Graphics::ANCHOR_RIGHT,
                         up ? AppData::ColorBlue : AppData::ColorRed);
        }
    }
    void DrawList(Graphics& g) const {
        int y = 30;
        for (const Page::Row& row : page_.rows) {
            g.SetColor(row.score == AppData::GetHighScore() ? AppData::ColorRed
                                                            : AppData::ColorBlack);
            g.DrawString(fmt::format("{}  {}", row.place, row.name), 18, y);
            g.DrawString(AppData::Comma(row.score), 216, y, Graphics::ANCHOR_RIGHT);
            y += 13;
        }
        DrawButton(g, kPeriods[(period_ + 1) % std::size(kPeriods)].name, 70, 184, PERIOD);
        if (page_.number > 0) DrawArrow(g, 40, 190, false, BEFORE, loopCounter_);
        if (page_.next != -1) DrawArrow(g, 196, 190, true, NEXT, loopCounter_);
    }

    Registration own_;
    int64_t changes_[std::size(kPeriods)] = {};  // since the last visit; above 0: better
    Page page_;
    size_t period_ = 0;
    RankState state_;
};

}  // namespace

SubFormRef CreateRank(RankState state) { return std::make_shared<RankForm>(state); }

}  // namespace game
