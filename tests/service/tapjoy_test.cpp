#include "service/tapjoy.h"

#include <doctest/doctest.h>

#include "base/clock.h"
#include "host/host.h"
#include "host/preferences.h"
#include "played_offers.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

struct Machine : Host {
    Offers& GetOffers() override { return offers; }
    Preferences* GetPreferences() override { return &preferences; }
    PlayedOffers offers;
    TemporaryFolder folder;
    Preferences preferences{folder.Path() / "preferences"};
};

const Tapjoy::Names kNames{.offerwall = "wall", .movie = "film", .freeMovie = "free"};

void Run(Tapjoy& tapjoy, int updates = 10) {
    for (int i = 0; i < updates; i++) tapjoy.Update();
}

}  // namespace

TEST_CASE("earned gems are credited once, even if the game ends in between") {
    constexpr int kEarned = 25, kLater = 10;
    for (bool isReached : {true, false})
        for (int updates = 0; updates < 5; updates++) {
            CAPTURE(isReached);
            CAPTURE(updates);
            Machine machine;
            machine.offers.balance = kEarned;
            machine.offers.isReached = isReached;
            {
                Tapjoy tapjoy("key", kNames, false);
                tapjoy.Start();
                Run(tapjoy, updates);
            }
            machine.offers.EndGame();
            machine.offers.isReached = true;
            machine.offers.balance += kLater;
            Tapjoy tapjoy("key", kNames, false);
            tapjoy.Start();
            Run(tapjoy);
            CHECK(tapjoy.GetBalance() == kEarned + kLater);
            CHECK(machine.offers.balance == 0);
        }
}

TEST_CASE("an offer has a state from the request to its end") {
    using enum Tapjoy::OfferState;
    Machine machine;
    Tapjoy tapjoy("key", kNames, false);
    CHECK(tapjoy.GetOfferState() == None);
    CHECK_FALSE(tapjoy.ShowOffers());  // it has not connected yet
    CHECK(tapjoy.GetOfferState() == Failed);

    tapjoy.Start();
    Run(tapjoy);
    CHECK(tapjoy.ShowOffers());
    CHECK(tapjoy.GetOfferState() == Start);
    Run(tapjoy, 1);
    CHECK(tapjoy.GetOfferState() == Disp);
    Run(tapjoy);
    CHECK(tapjoy.GetOfferState() == None);
    CHECK(tapjoy.GetBalance() == PlayedOffers::kPay);
    tapjoy.SubBalance(1000);
    CHECK(tapjoy.GetBalance() == 0);

    machine.offers.hasContent = false;
    CHECK(tapjoy.ShowMovie());
    Run(tapjoy);
    CHECK(tapjoy.GetOfferState() == Failed);
    CHECK(machine.offers.shown == "wall ");
}

TEST_CASE("after a time limit the player no longer waits for an offer, and a late one is ignored") {
    static int64_t now = 0;
    Clock::SetSource({[] { return now; }, [] { return now; }});
    Machine machine;
    Tapjoy tapjoy("key", kNames, false);
    tapjoy.Start();
    Run(tapjoy);
    machine.offers.isSilent = true;
    CHECK(tapjoy.ShowMovie());
    now += 20'000;
    Run(tapjoy);
    CHECK(tapjoy.GetOfferState() == Tapjoy::OfferState::Start);
    now += 20'000;
    Run(tapjoy);
    CHECK(tapjoy.GetOfferState() == Tapjoy::OfferState::Failed);
    machine.offers.isSilent = false;
    machine.offers.Request("film");  // the late answer
    Run(tapjoy);
    CHECK(tapjoy.GetOfferState() == Tapjoy::OfferState::Failed);
    CHECK(machine.offers.shown.empty());
}
