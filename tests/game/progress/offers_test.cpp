/*
 * Checks that diamonds earned through offers, videos and notices are neither lost nor given twice.
 * The first test plays four scripted games in one folder, so each continues from the save of the
 * one before, while one PlayedOffers object lives through all of them. Player links the words of
 * the scripts to the purse, the bonus buttons and the notices. The second test needs no script: it
 * makes saving fail on a Stage and compares the purse with the Tapjoy balance after loading.
 */
#include <doctest/doctest.h>

#include "blind_gpu.h"
#include "game/economy/money.h"
#include "game/economy/my_coin.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/fixture/options.h"
#include "game/fixture/stage.h"
#include "game/online/morvo_service.h"
#include "game/program/main.h"
#include "game/progress/bonus_button_system.h"
#include "game/progress/my_tapjoy.h"
#include "game/screens/shops/tapjoy_form.h"
#include "host/scripted/scripted_host.h"
#include "played_offers.h"
#include "temporary_folder.h"

using namespace game;

namespace {

// Plays the game together with a provider of offers.
class Player final : public ScriptedHost {
  public:
    // Each expectation answers with a text that tells what is wrong. The offers are held by
    // reference and must outlive the player.
    Player(PlayedOffers& offers, const Options& options, const char* script)
        : ScriptedHost(options, ParseScript("offers", script)), offers_(offers) {
        AddExpectation("diamonds", [](const std::string& wanted) {
            std::string found = std::to_string(MyCoin::GetInstance().GetCoin());
            return found == wanted ? "" : "there are " + found;
        });
        AddExpectation("button", [](const std::string& kind) {  // it appears at random
            auto& buttons = Worlds::Instance().Main.system<BonusButtonSystem>();
            // Draws the contents again up to 1000 times, until the wanted kind is shown.
            for (int i = 0; i < 1000 && !buttons.Shows(std::stoi(kind)); i++)
                buttons.LotExContents();
            return buttons.Shows(std::stoi(kind)) ? "" : "it does not come";
        });
        // Holds only if the payment is refused. An amount that can be paid is really taken, and
        // the script then fails.
        AddExpectation("price", [](const std::string& diamonds) {
            return AppData::PayCoin(std::stoi(diamonds)) ? "it was paid" : "";
        });
        // Does not test anything, but queues a notice for the game.
        AddExpectation("notice", [this](const std::string& value) {
            notes_.push_back(value);
            return "";
        });
    }
    Gpu* GetGpu() override { return &blind_; }
    Offers& GetOffers() override { return offers_; }
    // Hands over the queue and leaves it empty, so a notice reaches the game once.
    std::vector<std::string> TakeNotes() override { return std::exchange(notes_, {}); }

  private:
    PlayedOffers& offers_;
    std::vector<std::string> notes_;
    BlindGpu blind_;
};

}  // namespace

TEST_CASE("rewards of offers and videos are received once, also if the game ends in between") {
    TemporaryFolder folder;
    // Two of the games quit while a reward of 25 is on the screen, and one with a reward of 10;
    // the next game has to give it. The purse goes from 300 to 325 and 350, then to 375 with the
    // sale. The video and the first notice of diamonds add 25 + 10 for 410, another offer makes
    // 435, and the last notice 445.
    const char* scripts[] = {
        R"(
        town
        expect diamonds 300
        expect button 1
        tap "Offer"
        expect shows "25"
        expect diamonds 300
        quit)",
        R"(
        tap "Start"
        expect shows "25"
        wait 60
        key Return
        wait 10
        expect diamonds 325
        expect button 3
        tap "Film"
        tap "Close"
        open tapjoy video
        tap "Watch"
        expect shows "25"
        wait 60
        key Return
        wait 1
        quit)",
        R"(
        tap "Start"
        expect form 1
        wait 40
        expect diamonds 350

        # Notices tell of a sale at the offers, then of diamonds and a video.
        expect notice currencysale_x2
        open save
        tap "Got it"
        expect shows "x2"
        wait 60
        key Escape
        expect shows "25"
        wait 60
        key Return
        wait 10
        expect diamonds 375
        expect notice movie_night
        expect notice dia_10
        open save
        tap "Got it"
        expect shows "10"
        wait 60
        key Return
        expect shows "25"
        wait 60
        key Return
        wait 10
        expect diamonds 410

        # Players who are short of diamonds hear of the offers, too.
        expect price 9999
        expect shows "Not enough diamonds"
        reach look at an offer
        tap "Yes"
        expect shows "25"
        wait 60
        key Return
        wait 10
        expect diamonds 435

        # Diamonds of a notice are safe as soon as it is told.
        expect notice dia_10
        open save
        tap "Got it"
        expect shows "10"
        quit)",
        R"(
        tap "Start"
        expect shows "10"
        wait 60
        key Return
        wait 10
        expect diamonds 445
        expect clean)",
    };
    PlayedOffers offers;
    for (const char* script : scripts) {
        CAPTURE(script);
        // Host and program are new in each round, so only the folder and the offers carry anything
        // over.
        Player host(offers, GameOptions(folder.Path()), script);
        Main program;
        REQUIRE(host.Run(program) == 0);
        offers.EndGame();
    }
    // The names gather over all four games, in the order in which they were shown.
    CHECK(offers.shown == "GetFreeTicket PlayAd GetFreeTicket FreeAd GetFreeTicket ");
}

TEST_CASE("a reward that could not be saved is offered again when the previous save is loaded") {
    constexpr int kReward = 25;
    // Loads either the state from before the reward or the one from after it.
    for (bool isSavedLater : {false, true}) {
        CAPTURE(isSavedLater);
        Stage stage;
        auto& service = MorvoService::GetInstance();
        auto& tapjoy = MyTapjoy::GetInstance();
        int diamonds = MyCoin::GetInstance().GetCoin();
        // Written before the balance arrives, so this state knows nothing of the reward.
        Bytes before = service.WriteGame();
        tapjoy.AddBalance(kReward);
        CHECK(TapjoyForm::AcquireBalance());
        CHECK_FALSE(TapjoyForm::AcquireBalance());  // one at a time
        stage.Wait(60);
        // No folder can be created under /proc, so the save that follows the key press fails.
        RecordStore::Setup("/proc/no such folder");
        stage.Press(KEY_SELECT);
        CHECK(stage.Shows("could not be saved"));
        // In memory the reward has already moved from the balance to the purse, despite the failed
        // save.
        CHECK(MyCoin::GetInstance().GetCoin() == diamonds + kReward);
        CHECK(tapjoy.GetBalance() == 0);
        service.LoadGame(isSavedLater ? service.WriteGame() : before);
        // The old state lacks the 25 diamonds, so they must be back in the balance. The later
        // state contains them, and offering them again would pay twice.
        CHECK(tapjoy.GetBalance() == (isSavedLater ? 0 : kReward));
        // Purse and balance together have the same sum in both cases.
        CHECK(MyCoin::GetInstance().GetCoin() + tapjoy.GetBalance() == diamonds + kReward);
    }
}
