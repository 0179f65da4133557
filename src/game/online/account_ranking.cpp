#include "game/online/account_ranking.h"

#include "base/config.h"
#include "base/errors.h"
#include "base/string_util.h"
#include "game/online/account.h"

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

}  // namespace

void DoProcRanking(int proc, const std::string& type, const std::string& value) {
    bool registers = proc >= PROC_TYPE_SET && IsLogined() && !value.empty() && value != "0";
    if (proc != PROC_TYPE_OPEN && proc != PROC_TYPE_SET_OPEN && !registers) return;
    OpenPage([=] {
        std::string place = registers ? SetRankData(type, value) : "";
        if (proc == PROC_TYPE_SET) return Page{};
        return proc == PROC_TYPE_SET_VIEW ? ResultPage(place + "#" + value) : RankPage(type);
    });
}

}  // namespace game::RankingForm
