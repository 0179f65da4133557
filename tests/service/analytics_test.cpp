/*
 * Checks that page views and the link behind an installation are kept in the preferences while
 * they cannot be sent. Each test has a Machine with its own temporary preferences, and a server
 * address where nothing answers, so that the saved text can be read back. The Config values are
 * shared by the whole program, so each test clears them at its end.
 */
#include <doctest/doctest.h>

#include "base/config.h"
#include "base/job.h"
#include "host/host.h"
#include "host/preferences.h"
#include "service/analytics_sender.h"
#include "service/analytics_tracker.h"
#include "temporary_folder.h"

using namespace morvo;

TEST_CASE("page views are saved until they can be sent, but only if there is a server for them") {
    struct Machine : Host {
        // The folder must be declared before the preferences, which are built from its path and
        // destroyed before it.
        TemporaryFolder folder;
        Preferences preferences{folder.Path() / "preferences"};
        Preferences* GetPreferences() override { return &preferences; }
        std::string PackageName() override { return "house.game"; }
    } machine;
    auto kept = [&] { return machine.preferences.GetString("_AnalyticsTracker", ""); };
    Jobs::Init();
    AnalyticsTracker::Setup();
    AnalyticsTracker::TrackPageView(false, "id", {"title"});
    CHECK(kept() == "");

    Config::ANALYTICS_SERVER = "https://127.0.0.1:1/collect";  // no server there
    // Setup is called again now that a server is set; the first call had none, and nothing was
    // saved.
    AnalyticsTracker::Setup();
    AnalyticsTracker::TrackPageView(true, "id", {"shop", "a&b"});
    std::string text = kept();
    CHECK(text.starts_with("1https://127.0.0.1:1/collect?&v=1&tid="));
    // A line break separates the entries, so one break means two page views.
    CHECK(std::ranges::count(text, '\n') == 1);  // the first start is a page view, too
    CHECK(text.find("&an=game&dp=") != text.npos);
    // A plain & would begin a new parameter in the address, so it has to be escaped.
    CHECK(text.find("a&b") == text.npos);
    // TrackPageView takes its id from here, while TrackPageViewId uses the one it is given.
    Config::ANALYTICS_ID = "this";
    AnalyticsTracker::TrackPageView(true, {"town"});
    AnalyticsTracker::TrackPageViewId(true, "other", {"town"});
    for (const char* id : {"tid=this&", "tid=other&"}) CHECK(kept().find(id) != text.npos);
    Config::ANALYTICS_ID.clear();
    Jobs::Finish();
    Config::ANALYTICS_SERVER.clear();
}

TEST_CASE("the link that led to the installation is saved until it can be sent") {
    struct Machine : Host {
        TemporaryFolder folder;
        Preferences preferences{folder.Path() / "preferences"};
        Preferences* GetPreferences() override { return &preferences; }
        std::string PackageName() override { return "house.game"; }
    } machine;
    using namespace AnalyticsSender;
    CHECK(RetrySendInstallReferrer());  // there is nothing to send
    Jobs::Init();
    Jobs::SetImmediate(true);
    Config::ANALYTICS_SERVER = "https://127.0.0.1:1/collect";  // no server there
    OnReceiveReferrer("");
    // An empty link is saved as a word of its own, which keeps it apart from having nothing to
    // send.
    CHECK(machine.preferences.GetString("_InstallReferrer") == "no_referrer");
    CHECK(!RetrySendInstallReferrer());
    std::string hit = AnalyticsSender::MakeUrl(HitType::Event, "id", {"&ec=tea"});
    CHECK(hit.find("&tid=id&") != hit.npos);
    CHECK(hit.find("&t=event&") != hit.npos);
    CHECK(hit.find("&an=game&ec=tea&z=") != hit.npos);
    // Equal arguments must still give different addresses, so that two equal events are not taken
    // for one.
    CHECK(hit != AnalyticsSender::MakeUrl(HitType::Event, "id", {"&ec=tea"}));
    Jobs::SetImmediate(false);
    Jobs::Finish();
    Config::ANALYTICS_SERVER.clear();
}
