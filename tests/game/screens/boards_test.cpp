// Screens for errands, trophies, hunts and the lonely house.
#include "app/touch.h"
#include "game/ai/treasure.h"
#include "game/common/records.h"
#include "game/common/save_keys.h"
#include "game/data/campaign_data.h"
#include "game/data/data_types.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/mission_data.h"
#include "game/data/script.h"
#include "game/data/slot_data.h"
#include "game/data/treasure_info.h"
#include "game/data/trophy_data.h"
#include "game/debug/towns.h"
#include "game/economy/holdings.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/mission_system.h"
#include "game/progress/my_billing.h"
#include "game/progress/trophy_system.h"
#include "game/screens/menus/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/shops/open.h"
#include "game/view/touch_kind.h"
#include "io/property.h"
#include "io/record_store.h"

namespace game {
namespace {

World& Main() { return Worlds::Instance().Main; }
Entity& Town() { return *Main().system<TownSystem>().currentTown(); }
// Counts the copper of the current town only.
int Copper() { return AppData::GetCoinDeposit(&Town(), *ItemData::CopperCoinItem()); }

// Completes a trophy without its condition being met, and returns the record so that a test can
// read its prize. A wrong name throws, so a changed table is noticed at once.
TrophyData& Win(std::string_view name) {
    for (TrophyData& trophy : Data::trophyData)
        if (trophy.name == name) {
            trophy.ChangeState(TrophyData::STATE_COMPLETED);
            return trophy;
        }
    throw std::out_of_range("no such trophy");
}

}  // namespace

TEST_CASE("an errand is accepted and paid at the board") {
    Stage stage;
    Build(Main(), "Town hall");
    // Closes all errands, so that the board is empty and the ones started below are the only ones
    // on it.
    for (MissionData& mission : Data::missionData) mission.CloseMission();
    stage.Open(CreateMissionSelect());
    CHECK(stage.Shows("No errands today"));
    stage.Press(KEY_SELECT);
    stage.Leave();

    MissionData& errand = Data::missionData.Get(0);
    errand.StartMission();
    stage.Open(CreateMissionSelect());
    CHECK(stage.Shows("1 to do"));
    stage.Tap("See off");
    CHECK_FALSE(MissionSystem::IsChallengingMission(errand.id));  // this tap only shows the prize
    stage.Tap("See off");
    CHECK(MissionSystem::IsChallengingMission(errand.id));
    CHECK(stage.top() == nullptr);

    MissionData& other = Data::missionData.Get(1);  // only one errand at a time
    other.StartMission();
    stage.Open(CreateMissionSelect());
    stage.Tap(other.GetMissionTitle());
    stage.Tap(other.GetMissionTitle());
    stage.Wait();
    // The cancel button is not tapped on the screen. Its event is sent to the world directly, with
    // the id and value that mark this button.
    auto end = std::make_shared<TouchComponent>();
    end->id = ID_BUTTON;
    end->value = VALUE_MISSION_CANCEL_BUTTON;
    // The check at the start of a round tests the answer of the round before. So the back key and
    // "No" must both keep the errand, and only "Yes" ends it, which is checked after the loop.
    for (std::string answer : {"", "No", "Yes"}) {
        CHECK(MissionSystem::IsChallengingMission(other.id));
        Main().Send(EventType::ButtonTouch,
                    TouchEvent{.type = TouchEvent::TYPE_CLICK, .component = end}, nullptr);
        stage.Wait();
        answer.empty() ? stage.Press(KEY_SOFT2) : stage.Tap(answer);  // "back" answers nothing
    }
    CHECK_FALSE(MissionSystem::IsChallengingMission(other.id));
    other.CloseMission();

    // Sets the progress to its goal, so that opening the board is enough to finish the errand.
    errand.SetNowValue(errand.clearBorder());
    stage.Open(CreateMissionSelect());
    stage.Wait(60);
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(stage.Shows("All done for today"));
    // There is no copper box yet. The prize waits as a delivery, so the errand can end.
    MyBilling& post = MyBilling::GetInstance();
    REQUIRE(post.tasks().size() == 1);
    CHECK(post.tasks()[0]->provisionValue() == errand.rewardAmount());
    // Starts the same errand once more, now with a copper box in town, to compare direct payment
    // with the delivery.
    errand.CloseMission();
    errand.StartMission();
    Build(Main(), "Copper box");
    int before = Copper();
    errand.SetNowValue(errand.clearBorder());
    stage.Open(CreateMissionSelect());
    stage.Wait(60);
    stage.Press(KEY_SELECT);
    stage.Wait();
    CHECK(Copper() == before + errand.rewardAmount());
    stage.Leave();
    // Hands out the waiting delivery. Its screens are closed one by one until none is left, and
    // the copper then holds two rewards: one paid directly and one delivered.
    post.UpdateApplyTask();
    while (stage.top()) {
        stage.Wait(60);
        stage.Press(KEY_SELECT);
        stage.Wait();
    }
    CHECK(Copper() == before + 2 * errand.rewardAmount());
    CHECK(post.tasks().empty());
    // The errand has been paid, so even two taps do not accept it again.
    stage.Open(CreateMissionSelect());
    stage.Tap("See off");
    stage.Tap("See off");
    CHECK_FALSE(MissionSystem::IsChallengingMission(errand.id));
}

TEST_CASE("goods from a chest count for the errand, too") {
    Stage stage;
    Build(Main(), "Town hall");
    Entity& yard = Build(Main(), "Goods yard");
    MissionData& errand = Data::missionData.Get(20);
    // The record is chosen by its number, so its type is checked before the target is replaced.
    REQUIRE(errand.condType == MissionData::TYPE_ITEM_GET);
    errand.condTarget =
        Data::itemData.First([](const ItemData& i) { return i.name == "Herb"; })->id;
    errand.StartMission();
    Main().system<MissionSystem>().Challenge(errand);
    Entity& chest = Main().CreateTreasure(At(yard), 0);
    // Two herbs in one entry must raise both the stock and the progress by 2, not by 1 for the
    // entry.
    std::deque<TreasureResult> contents{{{DataTypes::Item, errand.condTarget}, 2}};
    TreasureBoxResult(contents, &chest, true);
    CHECK(AppData::GetItemStock(&Town(), Data::itemData.Get(errand.condTarget)) == 2);
    CHECK(errand.nowValue() == 2);
}

TEST_CASE("goods from the town's shops count for the errand, too") {
    Stage stage;
    BuildTown(Main(), "bakehouse");
    Build(Main(), "Goods yard");
    AppData::AddCoinDeposit(&Town(), *ItemData::CopperCoinItem(), 100);
    MissionData& errand = Data::missionData.Get(20);
    // The cake counts as crafted once, before the shop is opened.
    Data::itemData.Get(errand.condTarget).AddCraftCount(1);
    errand.StartMission();
    Main().system<MissionSystem>().Challenge(errand);
    stage.Open(CreateTownShop());
    // Two taps raise the progress by only one, as the first does not buy yet.
    stage.Tap("Honey cake");
    stage.Tap("Honey cake");
    CHECK(errand.nowValue() == 1);
}

TEST_CASE("prizes of trophies can be taken one by one or all together") {
    Stage stage;
    Build(Main(), "Town hall");
    int coins = AppData::GetCoin();
    stage.Open(CreateTrophy());
    // With nothing to receive, the key must leave the list open.
    stage.Press(KEY_SELECT);
    CHECK(stage.top()->type_ == TYPE_TROPHY);
    stage.Leave();

    TrophyData& five = Win("5 people live here");
    stage.Open(CreateTrophy());
    stage.Tap("5 people live here");
    stage.Tap("5 people live here");
    CHECK(stage.Shows("Prizes received"));
    CHECK(AppData::GetCoin() == coins + five.num);
    stage.Press(KEY_SELECT);
    // The prize has been taken, so another tap opens nothing and the coins stay the same.
    stage.Tap("5 people live here");
    CHECK(stage.top()->type_ == TYPE_TROPHY);
    CHECK(AppData::GetCoin() == coins + five.num);

    // A pie needs a goods yard. Without one it waits as a delivery, and the other prizes are given.
    TrophyData& pie = Win("100 herring in town");
    // Win completes the three trophies while the sum is made. The coins of the pie trophy are part
    // of it, because only its goods have to wait.
    int all = Win("2 towns").num + Win("5 guests").num + pie.num;
    MyBilling& post = MyBilling::GetInstance();
    stage.Tap("All");
    CHECK(AppData::GetCoin() == coins + five.num + all);
    // The trophy counts as received although the pie is still on its way. The delivery now holds
    // it, so the trophy cannot give it again.
    CHECK(pie.isRewardReceived());
    CHECK(post.tasks().size() == 1);
    stage.Leave();
    Build(Main(), "Goods yard");
    // The delivery brings the pie alone; the coins must not change a second time.
    post.UpdateApplyTask();
    while (stage.top()) {
        stage.Wait(60);
        stage.Press(KEY_SELECT);
        stage.Wait();
    }
    CHECK(AppData::GetItemStock(&Town(), Data::itemData.Get(pie.rewardId)) == 1);
    CHECK(AppData::GetCoin() == coins + five.num + all);
}

TEST_CASE("trophies are checked one after the other") {
    Stage stage;
    Build(Main(), "Town hall");
    auto& trophies = Main().system<TrophySystem>();
    AppData::SetStartFlag(AppData::TropyStart, true);
    // A reference into the save data, so setting it to 30 later changes what the trophies are
    // checked against.
    auto& visitors = AppData::Saved(AppData::SAVEI_TOTAL_VISITOR_NUM);
    auto step = [&] {
        Main().Update(0);
        trophies.Execute();
    };
    // The first step settles whatever the new town already fulfils, so that before and waiting are
    // a firm base.
    step();
    int before = TrophySystem::CountCompletedTrophies(), waiting = trophies.ReceivableCount();
    visitors = 30;  // two trophies; the second one needs the first one
    // One step must complete both trophies, although the second depends on the first.
    step();
    CHECK(TrophySystem::CountCompletedTrophies() == before + 2);
    // The prizes that can be received are counted after a further step.
    step();
    CHECK(trophies.ReceivableCount() == waiting + 2);
}

TEST_CASE("the slot machine of the lonely house turns, stops and pays") {
    Stage stage;
    Build(Main(), "Town hall");
    // A reference into the save data; it follows each turn that is used.
    int& turns = AppData::Saved(AppData::SAVEI_SLOT_STOCK_COUNT);
    stage.Open(CreateSlotHouse());
    CHECK(stage.Shows("Next turn: visit on 3 more days"));
    stage.Tap("Presents, please");
    CHECK(stage.Shows("Come back soon"));
    stage.Leave();

    // Takes away the chance of misses and of prizes other than coins. Only coin prizes remain, so
    // the amount won can be checked below.
    for (SlotData& slot : Data::slotData)
        if (slot.Check(SlotData::FLAG_INIT_MISS) || slot.execScript[0][0] != Script::Coin)
            slot.rate = 0;
    turns = 2;
    int coins = AppData::GetCoin();
    stage.Open(CreateSlotHouse());
    stage.Tap("Presents, please");
    // The turn is paid for at the start, not when the reels stop.
    CHECK(turns == 1);
    Property save;
    save.Load(RecordStore::ReadRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1));
    CHECK(save.ints[AppData::SAVEI_SLOT_STOCK_COUNT] == 1);  // the turn stays used after a restart
    stage.Press(KEY_SOFT2);                                  // the screen cannot be left now
    CHECK(stage.top()->type_ == TYPE_SLOT_HOUSE);
    stage.Wait(50);
    stage.Tap("Stop");
    stage.Wait(130);
    // The reels have stopped, but the coins come only after the player has confirmed the result.
    CHECK(AppData::GetCoin() == coins);
    stage.Press(KEY_SELECT);
    stage.Wait(60);
    stage.Press(KEY_SELECT);
    int won = AppData::GetCoin() - coins;
    CHECK((won == 5 || won == 30));

    // Fills the energy first, so that a prize of 30 more has no room and the message for it
    // appears.
    AppData::AddStamina(AppData::GetMaxStamina());
    AppData::ExecuteScript(Ints{Script::Stamina, 30});  // another prize
    stage.Wait(1);
    CHECK(stage.Shows("No room for more"));
}

// The player presses keys quickly, then closes the window.
TEST_CASE("prizes are given once, whenever the player leaves") {
    Stage stage;
    Build(Main(), "Town hall");
    Build(Main(), "Copper box");
    MissionData& errand = Data::missionData.Get(0);
    AppData::SetStartFlag(AppData::Campaign, true);
    CampaignData& hunt = *Main().system<FriendCampaignSystem>().GetCurrentCampaignData();
    // Replaces the prize of the hunt with a fixed one, so that the expected 20 coins are known.
    hunt.bonusScript = {{Script::Coin, 20}};
    TrophyData& trophy = Win("2 towns");
    // Each show has a way to earn a prize and open its screen, a counter for the purse that is
    // paid into, and the amount. The amount is read once, when the array is built, so each of the
    // 60 rounds has to pay the same.
    const struct {
        const char* what;
        std::function<void()> begin;
        int (*count)();
        int given;
    } shows[] = {
        {"a trophy",
         [&] {
             // Sets the trophy back to completed, as the round before has taken its prize.
             trophy.ChangeState(TrophyData::STATE_COMPLETED);
             stage.Open(CreateTrophy());
             stage.Tap("All");
         },
         AppData::GetCoin, trophy.num},
        {"an errand",
         [&] {
             errand.StartMission();
             errand.SetNowValue(errand.clearBorder());
             stage.Open(CreateMissionSelect());
         },
         Copper, errand.LotRewardAmount()},
        {"a hunt",
         [&] {
             // Clears the hunt and then reports the defeats that its conditions ask for, so that
             // it is won again in each round.
             hunt.ResetData();
             for (const Ints& term : hunt.clearTerm)
                 FriendCampaignSystem::AddDefeat(term[1], term[2]);
             stage.Open(CreateCampaign());
         },
         AppData::GetCoin, 20},
    };
    // Three screens with 0 to 59 frames make 180 rounds. Each one leaves a frame later than the
    // last, so a moment at which a prize is lost or given twice shows up with its number.
    for (const auto& show : shows)
        for (int frames = 0; frames < 60; frames++) {
            CAPTURE(show.what);
            CAPTURE(frames);
            // Read anew in each round, because the prizes of earlier rounds stay in the purse.
            int before = show.count();
            show.begin();
            for (int i = 0; i < frames; i++) {
                // One key press for each frame, faster than the screens expect from a player.
                Canvas::GetInstance().KeyClick(KEY_SELECT);
                stage.Wait(1);
            }
            stage.Leave();
            // Leaving must pay whatever was still open, and nothing that the keys had already
            // collected.
            REQUIRE(show.count() == before + show.given);
        }
}

}  // namespace game
