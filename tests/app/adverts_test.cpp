/*
 * Checks how the advert unit, the height of the strip, the strip of the canvas and full-screen
 * adverts depend on the language and the host. Each provider is a small Host whose fields are its
 * answers. It is never passed on; the tested code finds it by itself.
 */
#include "app/adverts.h"

#include <chrono>
#include <thread>

#include <doctest/doctest.h>

#include "app/application.h"
#include "app/canvas.h"
#include "base/job.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("each language can have its own advert unit") {
    struct {
        std::string_view units, japanese, english;
    } cases[] = {
        {"", "", ""},
        {"plain/1", "plain/1", "plain/1"},
        {"@ja a/1 @en b/2", "a/1", "b/2"},
        {"@en\tb/2@ja\na/1", "a/1", "b/2"},
        {"@ja a/1", "a/1", ""},
        {"@jam a/1", "", ""},
    };
    // Units without a tag suit both languages. A tag must match as a whole, so "@jam" is not
    // "@ja". Spaces, tabs and line breaks all separate, and the order of the tags does not matter.
    for (const auto& c : cases) {
        CAPTURE(c.units);
        Language::Set(Language::JAPANESE);
        CHECK(ChooseAdUnit(c.units) == c.japanese);
        Language::Set(Language::ENGLISH);
        CHECK(ChooseAdUnit(c.units) == c.english);
    }
}

TEST_CASE("space for a strip is kept only if there is a provider") {
    struct Provider : Host {
        bool HasAdverts() override { return isThere; }
        float Density() override { return 2; }
        int BannerHeight() override { return height; }
        bool isThere = false;
        int height = 0;
    } provider;
    using AdMobPlugin::GetAdHeight;
    CHECK(GetAdHeight(AdSize::BANNER) == 0);
    provider.isThere = true;
    CHECK(GetAdHeight(AdSize::BANNER) == 100);  // before it has loaded
    // Unlike BANNER, this size has no height of its own. It stays 0 until the host reports one.
    CHECK(GetAdHeight(AdSize::SMART_BANNER) == 0);
    provider.height = 64;
    CHECK(GetAdHeight(AdSize::SMART_BANNER) == 64);
}

TEST_CASE("the canvas creates the strip and removes it") {
    struct Provider : Host {
        // 0 means that no advert was created. The 5 is an arbitrary number that must come back in
        // RemoveBanner.
        Advert CreateBanner(int, const std::string&, int) override { return isThere ? 5 : 0; }
        void RemoveBanner(Advert advert) override { removed = advert; }
        bool isThere = false;
        Advert removed = 0;
    } provider;
    Jobs::Init();
    Canvas& canvas = Canvas::GetInstance();
    // The first call only starts a change, which is still open until Jobs::Update. That is why the
    // second call must refuse.
    auto update = [&] {
        bool changes = canvas.UpdateAdMobView();
        CHECK_FALSE(canvas.UpdateAdMobView());  // one at a time
        Jobs::Update();
        return changes;
    };
    // The attempt counts as a change even though the host creates nothing, so the view is still
    // null afterwards.
    CHECK(update());
    CHECK(canvas.GetAdMobView() == nullptr);
    provider.isThere = true;
    IApplication::SetReadyAd(false);
    CHECK_FALSE(update());
    IApplication::SetReadyAd(true);
    CHECK(update());
    CHECK(canvas.GetAdMobView() != nullptr);
    CHECK_FALSE(update());
    Config::ADMOB_ENABLE = false;
    CHECK(update());
    CHECK(provider.removed == 5);
    Config::ADMOB_ENABLE = true;
}

TEST_CASE("an advert is shown when it has loaded, and the game continues meanwhile") {
    using State = InterstitialAd::State;
    struct Provider : Host {
        std::atomic<int> state = int(State::Load), shown = 0;
        Advert LoadFullScreenAdvert(const std::string& id) override { return id == "unit" ? 7 : 0; }
        int FullScreenAdvertState(Advert) override { return state; }
        void ShowFullScreenAdvert(Advert advert) override { shown = advert; }
    } provider;
    Jobs::Init();
    InterstitialAd advert;
    CHECK_THROWS(advert.Load());
    advert.SetAdUnitId("other");
    CHECK_FALSE(advert.Load());
    CHECK(advert.GetState() == State::None);
    advert.SetAdUnitId("unit");
    CHECK(advert.Load());
    // The advert is still loading, so Show only leaves a wish that is fulfilled later.
    advert.Show();
    Jobs::Update();
    CHECK(provider.shown == 0);
    provider.state = int(State::Loaded);
    // Waits for at most 500 × 10 ms, which is 5 seconds, and ends as soon as the advert is shown.
    for (int i = 0; i < 500 && provider.shown == 0; i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        Jobs::Update();
    }
    CHECK(provider.shown == 7);
    provider.shown = 0;
    // The host still answers Loaded, so this advert is ready without another Jobs::Update.
    CHECK(advert.Load());
    CHECK(advert.IsLoaded());
    advert.Show();
    CHECK(provider.shown == 7);  // at once
    Jobs::Finish();
}
