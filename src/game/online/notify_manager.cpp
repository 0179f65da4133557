#include "game/online/notify_manager.h"

#include <algorithm>

#include "base/string_util.h"
#include "game/game.h"
#include "host/host.h"
#include "io/player_prefs.h"

namespace game::NotifyManager {
namespace {

constexpr const char* NOTIFY_DATA_PREFS = "_notification_data";

}  // namespace

void UpdateValues() {
    std::vector<std::string> come = Host::Get().TakeNotes();
    if (come.empty()) return;
    std::string values = PlayerPrefs::GetString(NOTIFY_DATA_PREFS);
    for (const std::string& value : come) values += (values.empty() ? "" : "\n") + value;
    PlayerPrefs::SetString(NOTIFY_DATA_PREFS, values);
    PlayerPrefs::Save();
}

std::vector<std::string> TakeValues() {
    std::string kept = PlayerPrefs::GetString(NOTIFY_DATA_PREFS);
    if (kept.empty()) return {};
    PlayerPrefs::DeleteKey(NOTIFY_DATA_PREFS);
    PlayerPrefs::Save();
    List<std::string> values = StringUtil::Split(kept, "\n");
    return {values.rbegin(), values.rend()};
}

void DoNotify() { Host::Get().CancelNotes(false, true); }
void DoCancel() { Host::Get().CancelNotes(true, true); }

}  // namespace game::NotifyManager
