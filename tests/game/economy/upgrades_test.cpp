// Levels, their waiting times, and their buttons.
#include "base/clock.h"
#include "game/ai/character_factories.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/facility_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/valuable_data.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/facility_system.h"
#include "game/economy/upgrade_system.h"
#include "game/economy/valuable_system.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/first_town.h"
#include "game/fixture/stage.h"
#include "game/town/relocation_system.h"
#include "game/view/button_ids.h"
#include "game/view/info_system.h"
#include "game/view/quiet.h"

using namespace game;

// Level and finish time are held in the FacilityData that the springs share, while the upgrading
// flag, the HP and the town belong to each building. The test therefore starts an upgrade at one
// spring, reads the effects at another, and sets the finish time by hand instead of waiting for
// it.
TEST_CASE("all facilities of a kind gain a level together, limited by the rank of each town") {
    FirstTown realm;
    World& world = realm.world;
    auto& upgrades = world.system<UpgradeSystem>();
    Entity &beside = realm.Build("いやしの泉"), &spring = realm.Build("いやしの泉"),
           &other = realm.Build("いやしの泉");
    FacilityComponent& facility = spring.facility();
    FacilityData& data = facility.GetData();
    // The rank caps the level that a building can reach. Rank 3 leaves room for two upgrades and
    // is the cap that the checks at the end run into.
    realm.town().parameter()[Param::Rank].Store(3);
    REQUIRE(FacilitySystem::CanLevelUp(&spring));
    CHECK_FALSE(FacilitySystem::CanLevelUp(realm.town().town().townhall));

    upgrades.StartUpgrade(spring);
    // The upgrade was started at spring but is read at other, which shows that the remaining time
    // comes from the kind.
    int64_t left = other.facility().remainingUpgradeTimeMillis();
    CHECK(left > 0);
    CHECK(other.facility().isUpgrading());
    CHECK_FALSE(FacilitySystem::CanLevelUp(&other));
    realm.Run(5);
    CHECK(data.level == 1);

    // If the building with the end time is removed, or the realm is loaded, the upgrade continues.
    world.Send(EventType::DestructMapChips, {&beside, &spring}, true);
    CHECK(other.facility().Check(FacilityComponent::FLAG_UPGRADING));
    facility.FlagOff(FacilityComponent::FLAG_UPGRADING);

    // A value of 1 makes it visible that finishing the upgrade refills the HP to the new maximum.
    other.parameter()[Param::HP].Store(1);
    // A finish time one millisecond in the past lets the next update complete the upgrade.
    data.upgradeFinishTimeMillis = AppData::GetTimeMillis() - 1;
    realm.Run(1);
    CHECK(data.level == 2);
    CHECK_FALSE(other.facility().isUpgrading());
    // The argument of GetMaxHp() is the limit set by the town's rank, here 3, and not the level,
    // which is 2 at this point.
    CHECK(other.parameter()[Param::HP].value() == data.GetMaxHp(3));

    // A paid upgrade is finished, even if its last building has lost its town.
    upgrades.StartUpgrade(other);
    other.facility().belongTown = nullptr;
    data.upgradeFinishTimeMillis = 1;
    realm.Run(1);
    CHECK(data.level == 3);
    other.facility().belongTown = &realm.town();

    // The level of the kind may lie above what this town allows: with level 9 and rank 3 the
    // building counts as level 3, and LevelUp() refuses to go on.
    data.level = 9;
    CHECK(other.facility().level() == 3);
    CHECK(other.facility().isReachedLimitLevel());
    CHECK_FALSE(FacilitySystem::LevelUp(other));

    // Each minute costs five diamonds, and the price is at least that of one minute.
    CHECK(UpgradeSystem::CalcSpeedUpCost(3600) == 300);
    // The argument is in seconds: 3600 are 60 minutes, so 60 * 5 = 300, while 59 are less than a
    // minute and are charged as a whole one.
    CHECK(UpgradeSystem::CalcSpeedUpCost(59) == 5);
}

TEST_CASE("the effects of a kind's level are limited by the rank of the town") {
    FirstTown realm(2);
    auto& towns = realm.world.system<TownSystem>();
    Entities springs;
    // Each pair is a town index and its rank. One spring is built in each town while that town is
    // the current one, so springs[0] stands in the town of rank 1 and springs[1] in the town of
    // rank 9.
    for (auto [town, rank] : {std::pair(0, 1), {1, 9}}) {
        towns.SetCurrentTown(towns.towns()[size_t(town)]);
        realm.town().parameter()[Param::Rank].Store(rank);
        springs.push_back(&realm.Build("いやしの泉"));
    }
    FacilityData& kind = springs[0]->facility().GetData();
    // HP and upgrade time are asked from the shared kind, so a difference between the towns can
    // only come from the limit that is passed in.
    auto effect = [&](size_t town) {
        const FacilityComponent& spring = springs[town]->facility();
        return std::tuple(spring.level(), kind.GetMaxHp(spring.limitLevel()),
                          kind.GetLevelupTimeSeconds(spring.limitLevel()));
    };
    auto first = effect(0);
    // While the kind is still at its first level, neither rank cuts anything off, so both towns
    // give the same values.
    CHECK(effect(1) == first);
    kind.level = 5;
    // With the kind at level 5, rank 1 still holds its town at level 1, whereas rank 9 lets the
    // full 5 through.
    CHECK(effect(0) == first);
    CHECK(std::get<0>(effect(1)) == 5);
    CHECK(std::get<1>(effect(1)) > std::get<1>(first));
    CHECK(std::get<2>(effect(1)) > std::get<2>(first));
}

TEST_CASE("buildings become as strong as their level when their town rises in rank") {
    FirstTown realm(2);
    auto& towns = realm.world.system<TownSystem>();
    Entities towers;
    for (int rank : {9, 2}) {
        // The size of the list is 0 and then 1, so it serves as the index of the town. The second
        // town stays current after the loop, and it is the one whose rank rises below.
        towns.SetCurrentTown(int(towers.size()));
        realm.town().parameter()[Param::Rank].Store(rank);
        towers.push_back(&realm.Build("見張り台"));
    }
    // LevelUp() returns false at the limit of the first town, which ends the loop. The level is
    // shared, so towers[1] is now held back by its rank of 2 alone.
    while (FacilitySystem::LevelUp(*towers[0])) {
    }
    // The damage shows later whether a rise in rank keeps the missing HP or heals the tower.
    Param::SubValue(towers[1], Param::HP, 30);
    for (int rank = 3; rank <= 9; rank++) {
        Parameter& points = realm.town().parameter()[Param::Rank];
        // A town needs full experience to rise. The maximum is read again in each round because it
        // belongs to the current rank.
        points.SetExp(points.maxExp());
        REQUIRE(TownSystem::Rankup(realm.world, &realm.town()));
    }
    CHECK(towers[1]->facility().level() == 9);
    CHECK(Param::GetMaxValue(towers[1], Param::HP) == Param::GetMaxValue(towers[0], Param::HP));
    // The damage is kept as an absolute amount: however much the maximum has grown, exactly 30
    // points are missing.
    CHECK(Param::GetValue(towers[1], Param::HP) == Param::GetMaxValue(towers[1], Param::HP) - 30);
}

TEST_CASE("nobody has two posts, and the dead leave theirs") {
    FirstTown realm;
    World& world = realm.world;
    // Two null pointers stand for two empty posts. AssignStaff() returns the index of the post, or
    // -1 if there is none.
    FacilityComponent facility{.staffs = Entities(2)};
    Entity &ann = world.CreateEntity(), &bob = world.CreateEntity(), &cid = world.CreateEntity();
    CHECK(facility.AssignStaff(&ann) == 0);
    // Assigning the same person again returns the post already held, so post 1 stays free for bob.
    CHECK(facility.AssignStaff(&ann) == 0);
    CHECK(facility.AssignStaff(&bob) == 1);
    CHECK(facility.AssignStaff(&cid) == -1);
    CHECK(facility.UnassignStaff(&cid) == -1);
    ann.Destroy();
    CHECK(facility.GetAssignedStaffsNum() == 1);
    // The post of the destroyed ann has index 0 and counts as empty, so the first staff member is
    // found at index 1.
    CHECK(facility.GetFirstStaff() == &bob);
    // The freed post is filled again before anything else, and bob keeps his index.
    CHECK(facility.AssignStaff(&cid) == 0);
    facility.UnassignAllStaffs();
    CHECK(facility.NotAnyStaff());
}

TEST_CASE("a facility shows the first thing that it needs") {
    FirstTown realm;
    Entity &tower = realm.Build("見張り台"), &store = realm.Build("木の倉");
    FacilityComponent& facility = tower.facility();
    // Here -1 stands for a facility that shows no button.
    auto button = [](const Entity& e) {
        auto shown = ButtonOf(e);
        return shown ? shown->button : -1;
    };
    CHECK(button(tower) == ButtonIds::Unassigned);
    // The store merely fills the post here, which is enough to end the need for staff.
    facility.AssignStaff(&store);
    CHECK(button(tower) == -1);
    facility.FlagOn(FacilityComponent::FLAG_LOCK);
    CHECK(button(tower) == ButtonIds::Unlock);
    // The lock flag is still set, so this shows that a running upgrade hides the button for
    // unlocking.
    facility.FlagOn(FacilityComponent::FLAG_UPGRADING);
    CHECK(button(tower) == -1);

    CHECK(button(store) == -1);
    store.facility().belongTown = nullptr;
    CHECK(button(store) == ButtonIds::BelongTown);
}

TEST_CASE("treasures make people and buildings stronger while the realm has them") {
    FirstTown realm;
    Entity &ann = realm.world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({}),
           &tower = realm.Build("見張り台");
    auto& agency = realm.world.system<RelocationSystem>();
    // This resident is sent away and waits among the relocators, outside the town. The bonus for
    // residents has to reach such people too.
    agency.SendAway(realm.world.CreateHuman({.job = 1, .at = Location{100, 100}})->AddResident({}));
    Entity& waits = *agency.relocators().at(0);
    struct Case {
        int type;
        Entity& who;
        int paramId;
        // A pointer to a method lets one loop compare the maximum in some cases and the current
        // value in others.
        int (Parameter::*value)() const;
    };
    const Case cases[] = {
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP, ann, Param::HP, &Parameter::maxValue},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP, waits, Param::HP,
         &Parameter::maxValue},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_ATTACK_UP, ann, Param::Attack,
         &Parameter::value},
        {ValuableData::VALUABLE_TYPE_ALL_FACILITIES_HP_UP, tower, Param::HP, &Parameter::maxValue},
    };
    for (const Case& c : cases) {
        CAPTURE(c.type);
        ValuableData& curio = Data::valuableData.Get(1);
        // The same treasure is used for each case, so its stock is emptied before the value
        // without a bonus is read.
        curio.SubStock(curio.stock());
        curio.bonusType = c.type;
        // Equal bounds make the bonus exact: three pieces of 5 each add 15.
        curio.bonusMinValue = curio.bonusMaxValue = 5;
        // The type was written straight into the data, so the effects of that type are reset
        // before they are read.
        ValuableSystem::ResetEffectList(c.type);
        auto now = [&] { return (c.who.parameter()[c.paramId].*c.value)(); };
        int before = now();
        curio.AddStock(3);
        CHECK(now() == before + 15);
        curio.SubStock(3);
        CHECK(now() == before);
    }
}

TEST_CASE("buildings that are finished within a short time are shown in one window") {
    // It is static so that the clock's lambdas can read it without a capture. The test lets time
    // pass by adding to it.
    static int64_t now;
    Stage stage;
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    World& world = Worlds::Instance().Main;
    auto& upgrades = world.system<UpgradeSystem>();
    Build(world, "Town hall");
    auto finish = [&](std::string_view name) {
        Entity& e = Build(world, name);
        upgrades.StartUpgrade(e);
        // StartUpgrade() sets a finish time of its own, so the past time has to be written after
        // it.
        e.facility().GetData().upgradeFinishTimeMillis = now - 1;
        upgrades.Update(0);
        stage.Wait(100);
    };
    AppData::Saved(AppData::SAVEI_MONTH) = 1;  // on the first day messages do not wait
    world.system<TownSystem>().currentTown()->parameter()[Param::Rank].Store(3);
    finish("Watchtower");
    CHECK(stage.top());
    stage.Leave();
    Quiet::Break();
    // After Quiet::Break() the two finished stores are held back, and the first update after five
    // more minutes shows them together.
    finish("Timber store");
    finish("Hay store");
    CHECK_FALSE(stage.top());
    now += 5 * 60'000;
    upgrades.Update(0);
    stage.Wait(100);
    REQUIRE(stage.top());
    CHECK(stage.Shows("Timber store Lv.2"));
    CHECK(stage.Shows("Hay store Lv.2"));
    stage.Leave();
    // What has been shown is not kept: another update opens no second window.
    upgrades.Update(0);
    CHECK_FALSE(stage.top());

    for (std::string_view name : {"Larder", "Iron store", "Magic store", "Goods yard"}) {
        Entity& e = Build(world, name);
        upgrades.StartUpgrade(e);
        e.facility().GetData().upgradeFinishTimeMillis = now - 1;
    }
    Quiet::Break();
    upgrades.Update(0);
    CHECK_FALSE(stage.top());
    auto& bars = world.system<InfoSystem>();
    // Four buildings finished in one update are announced in two popup bars of two names each. A
    // popup with the expected text is made for each, to search for a bar like it.
    for (const char* text : {"Larder Lv.2, Iron store Lv.2", "Magic store Lv.2, Goods yard Lv.2"})
        CHECK(bars.SearchSamePopupBar(*bars.CreatePopup(text)));
    now += 5 * 60'000;
    upgrades.Update(0);
    stage.Wait(100);
    CHECK(stage.Shows("… and 2 more"));
    // The window has room for a part of the list at first, and the remaining names follow after a
    // further wait.
    stage.Wait(90);
    CHECK(stage.Shows("Magic store Lv.2"));
    CHECK(stage.Shows("Goods yard Lv.2"));
}

TEST_CASE("the first stores of their kinds are shown together at a quiet moment") {
    static int64_t now;
    Stage stage;
    EnterRealm([] { AppData::NewGame(0, "Ada", 1); });
    now = AppData::GetTimeMillis();
    Clock::SetSource({[] { return now; }, [] { return now; }});
    World& world = Worlds::Instance().Main;
    Build(world, "Town hall");
    stage.Leave();
    AppData::Saved(AppData::SAVEI_MONTH) = 1;  // on the first day messages do not wait
    Quiet::Break();
    Build(world, "Hay store");
    Build(world, "Larder");
    auto& towns = world.system<TownSystem>();
    towns.ShowNewStores();
    CHECK_FALSE(stage.top());
    now += 5 * 60'000;
    // The time is in seconds of the day, so this is 22:00, and the raid is started by the event
    // below. The quiet period has passed by now, so the raid alone holds the window back.
    AppData::Saved(AppData::SAVEI_TIME) = 22 * 3600;
    world.Send(EventType::TownAttack, towns.currentTown());
    towns.ShowNewStores();
    CHECK_FALSE(stage.top());  // not during a raid
    // At noon the raid no longer counts, and the stores held back twice are still there to be
    // shown.
    AppData::Saved(AppData::SAVEI_TIME) = 12 * 3600;
    towns.ShowNewStores();
    REQUIRE(stage.top());
    std::string shown;
    // The texts are collected before each key press, as a press may replace them. The limit of 20
    // ends the loop even if the window never closes.
    for (int taps = 0; stage.top() && taps < 20; taps++) {
        stage.Wait(40);
        shown += stage.Texts();
        stage.Press(KEY_SELECT);
    }
    CHECK(shown.find("Hay store done!") != std::string::npos);
    CHECK(shown.find("Larder done!") != std::string::npos);
    CHECK_FALSE(stage.top());
    // After the reset, an empty stage means that the stores were already shown, not that they are
    // waiting for a quiet moment.
    Quiet::Reset();
    towns.ShowNewStores();
    CHECK_FALSE(stage.top());
}
