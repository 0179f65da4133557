/*
 * Keeps a queue of page views in PlayerPrefs and sends them one at a time, oldest first.
 * TrackPageView adds to the end and saves, and DispatchPageView starts SendFirst, which after a
 * success removes the first hit and goes on with the next. Until Setup has run with a server in
 * the configuration, the other functions do nothing.
 */
#include "service/analytics_tracker.h"

#include <fmt/format.h>

#include "base/clock_time.h"
#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/job.h"
#include "base/log.h"
#include "base/string_util.h"
#include "base/text.h"
#include "host/host.h"
#include "host/http.h"
#include "host/player_prefs.h"
#include "service/analytics_sender.h"

namespace morvo::AnalyticsTracker {
namespace {

constexpr const char* ANALYTICS_KEY = "_AnalyticsTracker";

// The address is complete when the hit is added, so a repeated attempt sends the same ids. `retry`
// counts failures, but no hit is dropped because of it.
struct AnalyticsData {
    std::string url;
    int retry = 0;
    int64_t date = 0;
};
List<AnalyticsData> waiting;
bool isSetup = false, sending = false;

void Save() {
    // Also makes the text of an empty queue non-empty, which is how Setup recognises a later
    // start. The first hit follows the "1" directly, and each further one begins on a new line.
    std::string text = "1";  // the version of this format
    for (const AnalyticsData& hit : waiting)
        text +=
            fmt::format("{}{}\t{}\t{}", text.size() > 1 ? "\n" : "", hit.url, hit.retry, hit.date);
    PlayerPrefs::SetString(ANALYTICS_KEY, text);
    PlayerPrefs::SaveIfPossible();
}

void Load(std::string_view text) {
    for (const std::string& line : StringUtil::Split(text.substr(1), "\n", true)) {
        List<std::string> fields = StringUtil::Split(line, "\t");
        waiting.push_back({fields[0], ParseInt(fields[1]), ParseLong(fields[2])});
    }
}

// The job gets a copy of the address, so it does not touch the queue. `sending` prevents a second
// job, and new hits go to the end, so the first entry is still the same one when the answer
// arrives.
void SendFirst() {
    sending = true;
    Start(Job<std::string>{.fetch = [url = waiting[0].url] { return Fetch(url).error; },
                           .apply =
                               [](const std::string& error) {
                                   sending = false;
                                   if (error.empty())
                                       waiting.erase(waiting.begin());
                                   else
                                       waiting[0].retry++, Log::Info("page view: " + error);
                                   Save();
                                   // After a failure nothing more is sent until somebody calls
                                   // DispatchPageView again.
                                   if (error.empty()) DispatchPageView();
                               }});
}

}  // namespace

void Setup() {
    // The order matters: without a server `isSetup` stays false, which keeps TrackPageView and
    // DispatchPageView idle.
    if (Config::ANALYTICS_SERVER.empty() || std::exchange(isSetup, true)) return;
    std::string kept = PlayerPrefs::GetString(ANALYTICS_KEY);
    try {
        if (!kept.empty()) {
            Load(kept);
        } else {
            std::string referrer = Host::Get().Referrer().value_or("");
            // Reached only if nothing was ever saved, so the referrer is tracked once.
            if (!referrer.empty())
                TrackPageView(true, Config::ANALYTICS_ID, {"referrer", referrer});
            else if (!Config::DEBUG)
                TrackPageView(true, Config::ANALYTICS_ID,
                              {"noreferrer", JLocale::GetDefault().ToString()});
            Save();  // also if nothing waits, because the next start is not the first one
        }
        DispatchPageView();
    } catch (const std::exception& error) {
        Log::Info("page views", error);
    }
}

void TrackPageView(bool packageName, const std::string& id, const List<std::string>& path) {
    if (!isSetup) return;
    std::string page = StringUtil::Join("/", path);
    // {"shop", "buy"} becomes "/shop/buy", and with the package "a.b.c" it becomes
    // "/a.b.c/shop/buy".
    if (!page.starts_with('/')) page = "/" + page;
    if (packageName) page = "/" + Host::Get().PackageName() + page;
    using namespace AnalyticsSender;
    waiting.push_back({.url = MakeUrl(HitType::PageView, id, {"&dp=" + Encode(page)}),
                       .date = ClockTime::GetTime()});
    Save();
}

void DispatchPageView() {
    if (isSetup && !sending && !waiting.empty()) SendFirst();
}

}  // namespace morvo::AnalyticsTracker
