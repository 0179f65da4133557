#include "game/online/notify_manager.h"

#include <algorithm>

#include "base/string_util.h"
#include "game/game.h"
#include "game/online/morvo_service.h"
#include "host/host.h"
#include "host/morvo_plugin.h"
#include "host/player_prefs.h"

namespace game::NotifyManager {
namespace {

constexpr const char* NOTIFY_DATA_PREFS = "_notification_data";

enum Level { LOCAL, PUSH };
std::string WithLevel(const std::string& option, Level level) {
    for (size_t at = 0; (at = option.find("@level", at)) != option.npos; at++)
        if (at + 6 < option.size() && std::isspace(uint8_t(option[at + 6]))) return option;
    return fmt::format("@level {} {}", int(level), option);
}
std::string OfLines(int id, const std::string& option) {
    return fmt::format("@id {} @multiline on {}", id, option);
}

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

void SendString(int id, int64_t delay, const std::string& text, const std::string& option) {
    MorvoPlugin::SendNotification(delay, text,
                                  fmt::format("@id {} {}", id, WithLevel(option, LOCAL)));
}
void SendText(int id, int64_t delay, const std::string& text, const std::string& option) {
    SendString(0, delay, text, OfLines(id, option));
}

Fetch<bool> SendPushString(int id, std::string friendId, std::string text, std::string option) {
    return [=] {
        MorvoService::ConnectNotificationSend(
            friendId, fmt::format("@id {}@text {} {}", id, text, WithLevel(option, PUSH)),
            id == -1 ? "" : std::to_string(id));
        return true;
    };
}
Fetch<bool> SendPushText(int id, std::string friendId, std::string text, std::string option) {
    constexpr int kPushId = 100;
    return SendPushString(kPushId, std::move(friendId), std::move(text), OfLines(id, option));
}

void DoNotify() { Host::Get().CancelNotes(false, true); }
void DoCancel() { Host::Get().CancelNotes(true, true); }

}  // namespace game::NotifyManager
