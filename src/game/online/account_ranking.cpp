/*
 * Builds the ranking pages of the service and registers scores there. Drawing the button stores
 * its request, releasing the button passes that request to DoProcRanking, and DoProcRanking gives
 * OpenPage a function for the worker thread. There the values are encoded and a score is sent
 * before the address of the page is returned, so a failure on the way throws and no page is
 * returned.
 */
#include "game/online/account_ranking.h"

#include "base/config.h"
#include "base/deref.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "game/common/resource_sets.h"
#include "game/online/account.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"

namespace game::RankingForm {
namespace {

using namespace LoginForm;

std::string Program(const char* index, const char* code) {
    return Encrypt(std::to_string(Config::PID), index, code);
}

Page RankPage(const std::string& type) {
    std::string program = Program(ENC_KEY_1, "E202");
    std::string account = IsLogined() ? Encrypt(GetUsrObjId(), ENC_KEY_3, "E212") : "";
    return {MakePageUrl(Config::MORVO_ACOUNT_SERVER + "ranking.php",
                        {{"keyword1", program}, {"keyword2", account}, {"keyword3", type}})};
}

std::string SetRankData(const std::string& type, const std::string& value) {
    // Grouping commas are removed, so "12,500" is sent as "12500".
    std::string digits = StringUtil::Replace(value, ",", "");
    std::string program = Program(ENC_KEY_2, "E201");
    std::string account = Encrypt(GetUsrObjId(), ENC_KEY_3, "E211");
    std::string place = Post("ranking/accessRankData.php", {program, account, type, digits});
    if (place.empty()) throw MorvoException("E221");
    return place;
}
Page ResultPage(const std::string& result) {
    return {MakePageUrl(Config::MORVO_ACOUNT_SERVER + "retSetRanking.php",
                        {{"keyword", Encrypt(result, ENC_KEY_4, "E222")}})};
}

std::string place;  // registered but not shown yet; only used in the service lane

constexpr int kButton = 20180209;
struct {
    int proc = 0;
    std::string type, value;
} drawn;

}  // namespace

void DoProcRanking(int proc, const std::string& type, const std::string& value) {
    bool shows = proc == PROC_TYPE_OPEN || proc == PROC_TYPE_SET_OPEN;
    // PROC_TYPE_SET_OPEN_ALL also passes this test, but the next line returns before anything is
    // sent. The login is checked here, at the time of the call.
    bool registers = proc >= PROC_TYPE_SET && IsLogined() && !value.empty() && value != "0";
    if (!shows && proc != PROC_TYPE_SET && proc != PROC_TYPE_SET_VIEW) return;
    OpenPage([=] {
        if (registers) try {
                place = SetRankData(type, value);
            } catch (const MorvoException& error) {
                if (!shows) throw;
                // If this throws, its error leaves before ShowError, so the failed registration is
                // not reported as well.
                Page ranking = RankPage(type);  // without a connection this fails, too
                ShowError(error);
                return ranking;
            }
        if (shows) return RankPage(type);
        // The empty page means that nothing is opened: PROC_TYPE_SET only registers, and
        // PROC_TYPE_SET_VIEW needs a place to show.
        if (proc == PROC_TYPE_SET || !IsLogined() || place.empty()) return Page{};
        Page page = ResultPage(place + "#" + value);
        // Cleared only after ResultPage has succeeded. If encoding throws, the place is still
        // there for the next call.
        place.clear();
        return page;
    });
}

void OpenAllRankPage() {
    OpenPage([] {
        std::string account = IsLogined() ? Encrypt(GetUsrObjId(), ENC_KEY_3, "E213") : "";
        return Page{
            MakePageUrl(Config::MORVO_ACOUNT_SERVER + "scoreRanking.php", {{"keyword", account}})};
    });
}

void DrawButton(Graphics& g, int x, int y, int type, const std::string& value, int proc) {
    constexpr int kRanking = 5;
    drawn = {proc, std::to_string(type), value};
    TouchOption touch;
    touch.onTouchEvent = OnTouchEvent;
    DrawTouchButton(g, Deref(AppData::GetResourceManager(AppData::RSRES_FRAMEWORK)), kRanking, x, y,
                    {.kind = ID_DLGSEL, .value = kButton, .sprite = {.scale = 50}, .touch = touch});
}
bool OnTouchEvent(const TouchEvent& e) {
    if (!e.component || e.component->value != kButton) return true;
    // Pressing and moving are claimed as well, but only the release starts the request.
    if (e.type == TouchEvent::TYPE_UP) DoProcRanking(drawn.proc, drawn.type, drawn.value);
    return false;
}

}  // namespace game::RankingForm
