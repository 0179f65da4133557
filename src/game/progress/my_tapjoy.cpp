#include "game/progress/my_tapjoy.h"

#include <algorithm>

#include <fmt/format.h>

#include "base/string_util.h"
#include "base/text.h"
#include "game/economy/my_coin.h"
#include "game/program/save_recorder.h"
#include "host/player_prefs.h"

namespace game {
namespace {

// Rewards that were given to a realm but may be missing in its save: "TIME:DIAMONDS", separated by
// commas. The time is that of the line in the realm's own log.
constexpr const char* kGiven = "_Tapjoy given";

bool IsInLog(int64_t time) {
    return std::ranges::any_of(MyCoin::GetInstance().GetLog(), [=](const auto& line) {
        return line.Type == MyCoin::LOGTYPE_TAPJOY && line.Time == time;
    });
}

}  // namespace

MyTapjoy::MyTapjoy()
    : Tapjoy(SDK_KEY,
             {.offerwall = OFFEREALL_NAME, .movie = MOVIEAD_NAME, .freeMovie = FREEAD_NAME}, true) {
}

MyTapjoy& MyTapjoy::GetInstance() {
    static MyTapjoy tapjoy;
    return tapjoy;
}

void MyTapjoy::GiveBalance(int num) {
    MyCoin& coin = MyCoin::GetInstance();
    coin.AddCoin(num, MyCoin::LOGTYPE_TAPJOY);
    std::string given = PlayerPrefs::GetString(kGiven);
    given += fmt::format("{}{}:{}", given.empty() ? "" : ",", coin.GetLog().back().Time, num);
    PlayerPrefs::SetString(kGiven, given);
    SubBalance(num);  // stores both
    if (!SaveRecorder::SaveGameOrTell()) return;
    PlayerPrefs::DeleteKey(kGiven);
    PlayerPrefs::Save();
}

void MyTapjoy::TakeBackUnsaved() {
    std::string given = PlayerPrefs::GetString(kGiven);
    if (given.empty()) return;
    int lost = 0;
    for (const std::string& entry : StringUtil::Split(given, ",")) {
        List<std::string> parts = StringUtil::Split(entry, ":");
        if (!IsInLog(ParseLong(parts[0]))) lost += ParseInt(parts[1]);
    }
    PlayerPrefs::DeleteKey(kGiven);
    AddBalance(lost);  // stores both
}

}  // namespace game
