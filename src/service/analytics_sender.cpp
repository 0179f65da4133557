/*
 * Builds the address of a hit and fetches it. The install referrer is first stored in PlayerPrefs
 * and deleted only after it was sent, so the stored key is also the sign that there is still
 * something to send.
 */
#include "service/analytics_sender.h"

#include <fmt/format.h>

#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "base/url.h"
#include "host/host.h"
#include "host/http.h"
#include "host/player_prefs.h"
#include "service/request.h"

namespace morvo::AnalyticsSender {
namespace {

constexpr const char* INSTALL_REFERRER_KEY = "_InstallReferrer";

// A new id for each message, so that nobody can find out which messages come from the same player.
std::string MakeClientId() {
    std::string id = NewNumber(16);
    id[12] = '4', id[16] = 'a';  // these digits mark a random UUID
    // Goes from the back to the front, so that a new "-" does not move the places that are still
    // to come.
    for (size_t at : {20, 16, 12, 8}) id.insert(at, "-");
    return id;
}

}  // namespace

std::string Encode(const std::string& text) { return URLEncoder::Encode(text); }
std::string GetApplicationName() {
    std::string package = Host::Get().PackageName();
    // Without a dot rfind gives npos, and npos + 1 is 0, so the whole name is returned. "a.b.town"
    // gives "town".
    return package.substr(package.rfind('.') + 1);
}

std::string MakeUrl(HitType type, const std::string& id, const std::vector<std::string>& param) {
    uint32_t uncached = 0;
    // The cast to uint8_t matters where char is signed: a negative byte would otherwise set all
    // the higher bits.
    for (char byte : Host::Get().RandomBytes(4)) uncached = uncached << 8 | uint8_t(byte);
    // The parameters are joined without a separator, since each brings its own "&". The random
    // number at the end makes addresses differ, so that no cache answers, and the shift keeps it
    // within 31 bits.
    return fmt::format("{}?&v=1&tid={}&cid={}&t={}&dl={}&an={}{}&z={}", Config::ANALYTICS_SERVER,
                       id, MakeClientId(), HIT_TYPES[int(type)], Encode(Config::URL_SITE),
                       GetApplicationName(), fmt::join(param, ""), uncached >> 1);
}

bool SendData(HitType type, const std::string& id, const std::vector<std::string>& param) {
    if (Config::ANALYTICS_SERVER.empty()) return false;
    std::string error = Fetch(MakeUrl(type, id, param)).error;
    if (!error.empty()) Log::Info("AnalyticsSender: " + error);
    return error.empty();
}
bool SendReferrer(const std::string& referrer) {
    std::string page = "/" + Host::Get().PackageName() + "/referrer/" + referrer;
    return SendData(HitType::PageView, Config::ANALYTICS_ID, {"&dp=" + Encode(page)});
}

void OnReceiveReferrer(const std::string& referrer) {
    // An empty text would look like "nothing is waiting" to RetrySendInstallReferrer, so a word
    // takes its place.
    PlayerPrefs::SetString(INSTALL_REFERRER_KEY, referrer.empty() ? "no_referrer" : referrer);
    PlayerPrefs::Save();
    RetrySendInstallReferrerAsync();
}
bool RetrySendInstallReferrer() {
    std::string waiting = PlayerPrefs::GetString(INSTALL_REFERRER_KEY);
    if (waiting.empty()) return true;
    // After a failure the key stays for the next attempt.
    if (!SendReferrer(waiting)) return false;
    PlayerPrefs::DeleteKey(INSTALL_REFERRER_KEY);
    PlayerPrefs::Save();
    return true;
}
void RetrySendInstallReferrerAsync(OnSendInstallReferrerCompleted method) {
    Start(Job<bool>{.fetch = RetrySendInstallReferrer, .apply = std::move(method)});
}

}  // namespace morvo::AnalyticsSender
