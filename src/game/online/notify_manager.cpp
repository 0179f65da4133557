/*
 * Stores texts that arrived with notifications as one preference string, a value per line, and
 * builds the option words for outgoing ones. The list is read from the preferences at each call
 * and not held in memory, so an index is valid until the next removal. Notifications for this
 * device go to MorvoPlugin, those for a friend to MorvoService. DoNotify clears old notifications
 * and lets the subclass plan new ones; DoCancel just clears.
 */
#include "game/online/notify_manager.h"

#include <algorithm>

#include "base/list_util.h"
#include "base/string_util.h"
#include "game/game.h"
#include "game/online/morvo_service.h"
#include "host/host.h"
#include "host/morvo_plugin.h"
#include "host/player_prefs.h"

namespace game {
namespace {

constexpr const char* NOTIFY_DATA_PREFS = "_notification_data";

enum Level { LOCAL, PUSH };
// An option that names its own level wins: "@level 2" comes back unchanged, while "" becomes
// "@level 0 " for LOCAL. The word counts only with whitespace behind it, so "@levels" does not
// match and the search goes on.
std::string WithLevel(const std::string& option, Level level) {
    for (size_t at = 0; (at = option.find("@level", at)) != option.npos; at++)
        if (at + 6 < option.size() && std::isspace(uint8_t(option[at + 6]))) return option;
    return fmt::format("@level {} {}", int(level), option);
}
std::string OfLines(int id, const std::string& option) {
    return fmt::format("@id {} @multiline on {}", id, option);
}

}  // namespace

std::vector<std::string> NotifyManager::Values() {
    std::vector<std::string> values =
        StringUtil::Split(PlayerPrefs::GetString(NOTIFY_DATA_PREFS), "\n");
    // Drops the empty entries, such as the one that splitting an empty preference can give. A
    // value must not contain a newline, or it comes back as two.
    std::erase(values, "");
    return values;
}
void NotifyManager::SaveValues(const std::vector<std::string>& values) {
    PlayerPrefs::SetString(NOTIFY_DATA_PREFS, fmt::format("{}", fmt::join(values, "\n")));
    PlayerPrefs::SaveIfPossible();
}

// New values go behind the stored ones, so index 0 stays the oldest. They are saved before
// OnReceiveValue, which can therefore already read them with GetValue.
void NotifyManager::UpdateValues() {
    std::vector<std::string> come = MorvoPlugin::GetNotificationData(), values = Values();
    if (come.empty()) return;
    values.insert(values.end(), come.begin(), come.end());
    SaveValues(values);
    OnReceiveValue();
}

int NotifyManager::GetValuesNum() const { return int(Values().size()); }
std::optional<std::string> NotifyManager::GetValue(int index) const {
    std::vector<std::string> values = Values();
    if (index < 0 || index >= int(values.size())) return std::nullopt;
    return values[size_t(index)];
}
// The indices refer to the list before the call: {0, 2} on a, b, c leaves b. Duplicates and
// indices out of range have no effect.
void NotifyManager::RemoveValues(const std::vector<int>& indices) {
    std::vector<std::string> left, values = Values();
    for (int i = 0; i < int(values.size()); i++)
        if (!Contains(indices, i)) left.push_back(values[size_t(i)]);
    SaveValues(left);
}

void NotifyManager::SendString(int id, int64_t delay, const std::string& text,
                               const std::string& option) {
    MorvoPlugin::SendNotification(delay, text,
                                  fmt::format("@id {} {}", id, WithLevel(option, LOCAL)));
}
// The caller's id travels in the option words, behind the fixed id 0: id 5 gives "@id 0 @level 0
// @id 5 @multiline on ".
void NotifyManager::SendText(int id, int64_t delay, const std::string& text,
                             const std::string& option) {
    SendString(0, delay, text, OfLines(id, option));
}

Fetch<bool> NotifyManager::SendPushString(int id, std::string friendId, std::string text,
                                          std::string option) {
    // Copies its arguments, because the request runs after this method has returned.
    return [=] {
        MorvoService::ConnectNotificationSend(
            friendId, fmt::format("@id {}@text {} {}", id, text, WithLevel(option, PUSH)),
            id == -1 ? "" : std::to_string(id));
        return true;
    };
}
Fetch<bool> NotifyManager::SendPushText(int id, std::string friendId, std::string text,
                                        std::string option) {
    constexpr int kPushId = 100;
    return SendPushString(kPushId, std::move(friendId), std::move(text), OfLines(id, option));
}

bool NotifyManager::IsPushEnable() { return MorvoService::GetInstance().IsPushEnable(); }
void NotifyManager::SetPushEnable(bool on) {
    MorvoService::GetInstance().SetPushEnable(on);
    Host::Get().SetPushEnabled(on);
}
NotifyManager::FilterLevel NotifyManager::GetFilterLevel() {
    return FilterLevel(MorvoPlugin::GetNotificationFilter());
}
void NotifyManager::SetFilterLevel(FilterLevel level) {
    MorvoPlugin::SetNotificationFilter(int(level));
}

void NotifyManager::DoNotify() {
    if (!MorvoService::GetInstance().IsGamePlaying()) return;
    // Must come before OnNotify, so that it cannot cancel what is planned there.
    MorvoPlugin::CancelNotifications(false, true);
    OnNotify();
}
void NotifyManager::DoCancel() {
    MorvoPlugin::CancelNotifications(true, MorvoService::GetInstance().IsGamePlaying());
}

MyNotify::MyNotify() {
    if (Host::Get().PushConfigured()) SetPushEnable(true);
}
MyNotify& MyNotify::GetInstance() {
    static MyNotify notify;
    return notify;
}

}  // namespace game
