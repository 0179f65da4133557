// Events by the real calendar: errands change, hunts follow each other, bought diamonds expire, and
// returning players are greeted.
#include "base/clock.h"
#include "game/common/save_keys.h"
#include "game/data/campaign_data.h"
#include "game/data/delay_event.h"
#include "game/data/event_data.h"
#include "game/data/mission_data.h"
#include "game/data/script.h"
#include "game/data/trophy_data.h"
#include "game/economy/my_coin.h"
#include "game/fixture/first_town.h"
#include "game/fixture/friends.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/login_bonus.h"
#include "game/progress/mission_system.h"

using namespace game;
using namespace game::AppData;

namespace {

constexpr int64_t kHour = 3'600'000;
// 2 April 2018, 15:00 UTC: a time when errands change. The days of errands last 24 hours.
constexpr int64_t kBegin = 1'522'681'200'000;
int64_t now;

struct Calendar {
    Calendar() {
        now = kBegin;
        Clock::SetSource({[] { return now; }, [] { return now; }});
    }
};

struct Island : Calendar, FirstTown {
    Island() { Run(5); }
    void Wait(int64_t hours) {
        now += hours * kHour;
        Run(1);
    }
    MissionSystem& missions() { return world.system<MissionSystem>(); }
    const CampaignData& campaign() {
        return *world.system<FriendCampaignSystem>().GetCurrentCampaignData();
    }
};

int FailedErrands() { return Data::eventData.Get(EVENT_MISSION_FAIURE).execNum(); }

}  // namespace

TEST_CASE("an errand lasts until its day ends") {
    Island island;
    const MissionData& errand = Data::missionData.Get(0);  // see off any monsters
    REQUIRE(errand.IsOpen());
    int border = errand.clearBorder();
    auto seeOff = [](int count) {
        MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_MONSTAER_DEFEAT, count, 5);
    };
    seeOff(3);  // the errand has not started yet
    CHECK(errand.nowValue() == 0);
    island.missions().Challenge(errand);
    MissionSystem::CheckAndAddPoint(MissionSystem::TYPE_ITEM_GET, 3, 5);
    seeOff(3);
    CHECK(errand.nowValue() == 3);
    island.Wait(23);
    CHECK(errand.nowValue() == 3);
    CHECK(FailedErrands() == 0);

    Get().delayEvents_ = {{.wait_ = 2}};  // the next words of a scene
    island.Wait(1);
    CHECK(FailedErrands() == 0);
    Get().delayEvents_.clear();
    island.Run(1);
    CHECK(FailedErrands() == 1);
    CHECK(errand.nowValue() == 0);
    CHECK(MissionSystem::challengingMissionData() == nullptr);

    island.Build("銅貨箱");
    // The errand was completed and paid, so it does not count as failed on the next day.
    island.missions().Challenge(errand);
    seeOff(border + 100);
    CHECK(errand.nowValue() == border);
    CHECK_FALSE(errand.IsComplete());
    island.missions().MissionClearCheck();
    island.missions().MissionClearCheck();
    CHECK(errand.IsComplete());
    CHECK(errand.clearCount() == 1);
    CHECK(MissionSystem::ToDayMissionCount().completed == 1);
    CHECK(Saved(SAVEI_MISSION_TOTAL_CLEAR) == 1);
    island.Wait(24);
    CHECK(FailedErrands() == 1);
    CHECK(errand.IsOpen());
    CHECK_FALSE(errand.IsComplete());

    // The prize of a completed errand is given on the next day, if the player has not taken it.
    island.missions().Challenge(errand);
    seeOff(border);
    island.Wait(24);
    CHECK(FailedErrands() == 1);
    CHECK(Saved(SAVEI_MISSION_TOTAL_CLEAR) == 2);
    CHECK(errand.nowValue() == 0);
    CHECK(MissionSystem::challengingMissionData() == nullptr);
}

TEST_CASE("hunts follow each other, and a hunt starts from zero when it returns") {
    Island island;
    std::vector<int> plan;  // id of the hunt on each day of the cycle
    for (const CampaignData& campaign : Data::campaignData)
        plan.insert(plan.end(), size_t(campaign.periodOfTime), campaign.id);
    auto target = [&] { return island.campaign().clearTerm[0][1]; };

    FriendCampaignSystem::AddDefeat(target(), 5);  // the player has not seen the board yet
    CHECK(FriendCampaignSystem::GetDefeatForMonsterId(target()) == 0);
    SetStartFlag(Campaign, true);
    int first = island.campaign().id;
    for (size_t day = 2; day < plan.size() * 2; day++) {  // kBegin is the start of day 2
        CAPTURE(day);
        island.Run(1);
        REQUIRE(island.campaign().id == plan[day % plan.size()]);
        bool begins = day > 2 && plan[day % plan.size()] != plan[(day - 1) % plan.size()];
        if (begins) REQUIRE(FriendCampaignSystem::GetDefeatForMonsterId(target()) == 0);
        FriendCampaignSystem::AddDefeat(target(), 1);
        REQUIRE(island.world.system<FriendCampaignSystem>().GetRestCampaignTime() % 86400 == 86399);
        now += 24 * kHour;
    }
    island.Run(1);
    CHECK(island.campaign().id == first);
    FriendCampaignSystem::AddDefeat(target(), 3);

    // When the clock is set back by a week and then right again, both hunts keep their state.
    for (int time = 0; time < 2; time++) {
        now -= 7 * 24 * kHour;
        island.Run(1);
        CHECK(island.campaign().id != first);
        CHECK(FriendCampaignSystem::GetDefeatForMonsterId(target()) == 7);
        now += 7 * 24 * kHour;
        island.Run(1);
        CHECK(island.campaign().id == first);
        CHECK(FriendCampaignSystem::GetDefeatForMonsterId(target()) == 3);
    }
}

TEST_CASE("a hunt is complete when all its monsters were seen off") {
    Island island;
    SetStartFlag(Campaign, true);
    auto& hunts = island.world.system<FriendCampaignSystem>();
    const Ints2& terms = island.campaign().clearTerm;
    REQUIRE(terms.size() > 1);
    for (const Ints& term : terms) {
        CHECK_FALSE(hunts.CheckClear());
        CHECK(FriendCampaignSystem::IsCampaignTargetMonster(term[1]));
        FriendCampaignSystem::AddDefeat(term[1], term[2]);
    }
    CHECK(hunts.CheckClear());
    island.Run(30);
    CHECK(hunts.clearAnnounce());

    // If the player does not fetch the prize, it is given after the hunt.
    const CampaignData& hunt = island.campaign();
    island.Wait(24 * hunt.periodOfTime);
    CHECK(&island.campaign() != &hunt);
    CHECK(hunt.IsRewardGet());
    REQUIRE(Get().delayEvents_.size() == 1);
    CHECK(Get().delayEvents_[0].script_ == hunt.bonusScript);
}

TEST_CASE("friends add to a hunt, and wrong numbers from friends do not reduce the count") {
    Island island;
    SetStartFlag(Campaign, true);
    MyFriend::GetInstance().RefreshFriendList(
        {.friends = {{.friendId = 7, .name = "Odo", .state = Friend::STATE_FRIEND}}});
    int target = island.campaign().clearTerm[0][1];
    for (int sent : {3, -100, INT_MAX}) {
        CAPTURE(sent);
        CampaignData his = island.campaign();
        his.AddDefeatCount(0, sent);
        GameDataRecord row(7, 0);
        row.Add("d1", his.GetSendByteData());
        GameFriendManager::GetInstance().TakeCampaigns({.rows = {row}});
        CHECK(FriendCampaignSystem::GetDefeatForMonsterId(target) == 3);
    }
    ForgetFriends();
}

TEST_CASE("each day counts once as a day with the game") {
    Island island;
    const EventData& greeting = Data::eventData.Get(EVENT_LOGIN_ANNOUNCE);
    SetStartFlag(SlotHouse, true);
    struct Visit {
        int hours;  // since the last visit
        int days, greetings, turns;
    };
    // In UTC, kBegin is 3 p.m.
    for (Visit v : {Visit{0, 1, 0, 0}, Visit{8, 1, 0, 0}, Visit{1, 2, 1, 0}, Visit{24, 3, 2, 1},
                    Visit{-48, 3, 2, 1}, Visit{1, 3, 2, 1}, Visit{24, 4, 3, 1}, Visit{480, 5, 4, 1},
                    Visit{24, 6, 5, 2}}) {
        now += v.hours * kHour;
        CAPTURE(now);
        CheckLoginBonus();
        CHECK(Saved(SYSSAVEL_LOGIN_DAILY_COUNT) == v.days);
        CHECK(greeting.execNum() == v.greetings);
        CHECK(Saved(SAVEI_SLOT_STOCK_COUNT) == v.turns);
    }
}

TEST_CASE("bought diamonds expire after half a year, and found ones never") {
    Island island;
    MyCoin& purse = MyCoin::GetInstance();
    purse.NewGame();
    purse.AddCoin(7);
    MyCoin::Product parcel{.id = 1, .orderId = {}, .consumable = true};
    purse.AddCoin(100, MyCoin::LOGTYPE_SHOP, &parcel);
    REQUIRE(purse.GetCoinList().back().RemainDays == 180);
    now += 30 * 24 * kHour;
    purse.AddCoin(50, MyCoin::LOGTYPE_SHOP, &parcel);
    purse.UseCoin(10);  // diamonds that expire first are used first
    for (auto [days, left] : {std::pair{149, 147}, {1, 57}, {29, 57}, {1, 7}, {1000, 7}}) {
        now += days * 24 * kHour;
        purse.LoadGame(purse.WriteGame());
        CAPTURE(days);
        CHECK(purse.GetCoin() == left);
    }
}
