// The choice of a party against a boss, and its price.
#include "base/config.h"
#include "game/ai/character_factories.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/job_data.h"
#include "game/data/param.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/friends.h"
#include "game/fixture/stage.h"
#include "game/map/area_system.h"
#include "game/screens/online/open.h"
#include "game/screens/parties/open.h"
#include "game/screens/screen_types.h"
#include "game/town/ostrel_system.h"

namespace game {
namespace {

// Opens areas until one with a boss succeeds. The update that follows lets the waiting entities be
// created, and the boss just added is then the last conquest in the list. The state is set by
// hand, so no scout has to find the boss first.
std::shared_ptr<BossConquest> FindBoss(World& world) {
    for (const AreaData& area : Data::areaData)
        if (area.boss != -1 && world.system<AreaSystem>().OpenArea(area.id)) {
            world.system<LazyEntityCreationSystem>().Update(0);
            auto conquest = world.system<BossConquestSystem>().conquests().back();
            conquest->state = BossConquest::Found;
            return conquest;
        }
    FAIL("no boss waits anywhere");
    // FAIL has already left the function by an exception; this line only spares a return value.
    throw 0;
}

// Builds a hall and settles up to three people in its town, each with a different job. Jobs of
// group 0 and rulers are passed over, so a ruler in a party can't be one of these people.
std::vector<Entity*> SettleFighters(World& world) {
    Entity& hall = Build(world, "Town hall");
    Entity& town = *hall.facility().belongTown;
    std::vector<Entity*> people;
    for (const JobData& job : Data::jobData)
        if (job.group != 0 && !job.isKing() && people.size() < 3) {
            Entity& e = *world.CreateHuman({.job = job.id, .at = At(hall), .town = &town});
            e.AddResident({.town = &town});
            people.push_back(&e);
        }
    return people;
}

}  // namespace

// The boss allows two fighters, and the ruler is added to them when the party sets out. The price
// is the sum for the two fighters alone.
TEST_CASE("a party costs energy once, and the ruler comes along for free") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    std::vector<Entity*> people = SettleFighters(world);
    auto conquest = FindBoss(world);
    auto name = [&](size_t i) { return people[i]->human().name; };
    int cost = conquest->CostOf(*people[0]) + conquest->CostOf(*people[1]);
    REQUIRE(cost > 0);

    stage.Open(CreateConquestMemberSelect(conquest));
    stage.Tap("Set out");  // the party is still empty
    CHECK(conquest->state == BossConquest::Found);
    stage.Tap("Choose the party");
    // With no energy at all, the tap on a person brings up the offer to refill instead of choosing
    // that person.
    AppData::SubStamina(AppData::GetStamina());
    stage.Tap(name(0));
    CHECK(stage.Shows("It can be filled up"));
    stage.top()->Pop();
    stage.Wait();
    // Both places are still free, so the refused tap has chosen nobody.
    CHECK(stage.Shows("2 more"));
    // Exactly the price of two fighters is added to an energy of zero; a charge for the ruler
    // could not be paid.
    AppData::AddStamina(cost);
    // The first two taps fill the party, and the third gets the answer that nobody else can come.
    for (size_t i = 0; i < 3; i++) stage.Tap(name(i));
    CHECK(stage.Shows("Nobody else can come"));
    stage.Tap("Confirm");
    REQUIRE(stage.Shows("2 / 2"));

    int before = AppData::GetStamina();
    stage.Tap("Set out");
    CHECK(conquest->state == BossConquest::WaitingForMember);
    CHECK(AppData::GetStamina() == before - cost);
    // Two chosen fighters and the ruler, who stands last in the list.
    REQUIRE(conquest->membersNum() == 3);
    CHECK(conquest->memberIds[0] == people[0]->id());
    CHECK(conquest->memberIds[1] == people[1]->id());
    CHECK(world.GetEntity(conquest->memberIds[2])->human().job().isKing());
    CHECK(stage.Shows("Off to a fight"));
}

TEST_CASE("a ruler who is away on a survey does not come along") {
    Stage stage;
    World& world = Worlds::Instance().Main;
    std::vector<Entity*> people = SettleFighters(world);
    // Set before the party leaves, because the ruler would otherwise join on "Set out".
    OstrelSystem::GetKing(world)->human().FlagOn(HumanComponent::FLAG_SURVEY);
    auto conquest = FindBoss(world);
    stage.Open(CreateConquestMemberSelect(conquest));
    AppData::AddStamina(AppData::GetMaxStamina());
    stage.Tap("Choose the party");
    stage.Tap(people[0]->human().name);
    stage.Tap("Confirm");
    stage.Tap("Set out");
    CHECK(conquest->state == BossConquest::WaitingForMember);
    // Compares the whole list, so an additional ruler would fail here as well.
    CHECK(conquest->memberIds == List<int64_t>{people[0]->id()});
}

// Follows a helper through the whole course: the button is missing, a helper of one's own is sent,
// a friend is called and paid for, the wait for that friend starts, and cancelling the fight ends
// it.
TEST_CASE("a player who has sent a helper can call one, for energy, and not twice in a row") {
    Stage stage;
    Config::INTERNET = true;
    World& world = Worlds::Instance().Main;
    std::vector<Entity*> people = SettleFighters(world);
    constexpr int kOdo = 17;
    // Odo's helper is made from the third person, whose job is compared later with that of the
    // friend who arrives.
    Befriend(kOdo, "Odo", *people[2]);
    auto conquest = FindBoss(world);
    stage.Open(CreateConquestMemberSelect(conquest));
    CHECK(!stage.Shows("Call a friend"));
    FormManager::GetInstance().ProcessBackKey();  // works like "Cancel"
    stage.Wait(2);
    CHECK(stage.top()->type_ == TYPE_NEW_TOWN_HALL);  // the screen below

    // The saved id stands for a helper who was sent out. It is stored before the screen opens
    // again, and this time "Call a friend" can be tapped.
    AppData::Saved(AppData::SAVEL_HELPER_ENTITY_ID) = people[0]->id();
    stage.Open(CreateConquestMemberSelect(conquest));
    stage.Tap("Choose the party");
    AppData::AddStamina(AppData::GetMaxStamina());
    stage.Tap(people[0]->human().name);
    stage.Tap("Confirm");
    // The called player is no longer a friend, so Odo takes the place.
    auto called = std::make_shared<std::vector<int>>(std::vector{kOdo + 1});
    stage.Open(CreateFriendCallSelect(called, conquest));
    stage.Tap("Odo");
    CHECK(*called == std::vector{kOdo});
    stage.top()->Pop();
    stage.Wait();
    stage.Tap("Call a friend");
    stage.Tap("Odo");
    stage.top()->Pop();
    stage.Wait();
    CHECK(stage.Shows("1 / 1"));
    int before = AppData::GetStamina(), helper = 35;  // the lowest price for a friend's help
    stage.Tap("Set out");
    // The friend is paid for on top of the one chosen fighter.
    CHECK(AppData::GetStamina() == before - conquest->CostOf(*people[0]) - helper);
    Entities friends = conquest->Friends();
    REQUIRE(friends.size() == 1);
    CHECK(friends[0]->human().jobId == people[2]->human().jobId);
    // The wait begins with setting out, not with the end of the fight.
    CHECK(GameFriendManager::GetInstance().IsFriendCoolingdownConquest(kOdo));
    world.system<BossConquestSystem>().CancelConquest(*conquest);  // Odo has not helped
    CHECK_FALSE(GameFriendManager::GetInstance().IsFriendCoolingdownConquest(kOdo));

    // Odo stays at home if he is no longer a friend.
    MyFriend::GetInstance().RefreshFriendList({});
    // The conquest still has its party, but its friends are looked up in the present list, which
    // is now empty.
    CHECK(conquest->Friends().empty());
    ForgetFriends();
    // The switch is global, so it is put back for later tests.
    Config::INTERNET = false;
}

TEST_CASE("each town uses another material to thank a friend") {
    constexpr int kMaterials[] = {Param::Grass, Param::Wood, Param::Food, Param::Iron,
                                  Param::MagicStone};
    Stage stage;
    std::vector<Entity*> people = SettleFighters(Worlds::Instance().Main);
    Entity* town = people[0]->resident().town;
    Befriend(17, "Odo", *people[0]);
    // Everything is emptied first, so that only the one material given next can pay.
    for (int kind : kMaterials) AppData::SubPoint(kind, AppData::GetPoint(kind));
    // The id of the town selects the material: a town with id 7 would use 7 % 5 = 2, which is
    // food.
    AppData::AddPoint(kMaterials[town->town().id % 5], 5);
    stage.Open(CreateFriendThank(17, town));
    stage.Tap("Say thank you");
    CHECK(!stage.Shows("There is not enough"));
    ForgetFriends();
}

// A page holds fifteen friends, so sixteen are just enough for a second page.
TEST_CASE("the sixteenth friend is on the second page") {
    Stage stage;
    std::vector<Entity*> people = SettleFighters(Worlds::Instance().Main);
    AppData::AddStamina(AppData::GetMaxStamina());
    constexpr int kFriends = 16;
    MyFriend::Lists lists;
    GameFriendManager::Rows rows;
    for (int id = 1; id <= kFriends; id++) {
        // Two digits keep any name from being part of another, as "Odo1" would be of "Odo15".
        std::string name = fmt::format("Odo{:02}", id);
        lists.friends.push_back({.friendId = id, .name = name, .state = Friend::STATE_FRIEND});
        rows.rows.push_back(GameDataRecord(id, 0));
        rows.rows.back().Add("t_user.name", name);
        rows.rows.back().Add("d0", GameFriend::UploadSerialize(*people[0]));
    }
    // The list of friends and the rows with their helpers are filled separately and belong
    // together by id.
    MyFriend::GetInstance().RefreshFriendList(lists);
    GameFriendManager::GetInstance().TakeFriends(rows);
    auto called = std::make_shared<std::vector<int>>();
    stage.Open(CreateFriendCallSelect(called, FindBoss(Worlds::Instance().Main)));
    CHECK(stage.Shows("Odo15"));
    CHECK_FALSE(stage.Shows("Odo16"));
    stage.Press(KEY_LEFT);
    CHECK_FALSE(stage.Shows("Odo15"));
    stage.Tap("Odo16");
    CHECK(*called == std::vector{kFriends});
    // With two pages, the same key that led to the second one leads round to the first.
    stage.Press(KEY_LEFT);
    CHECK(stage.Shows("Odo15"));
    ForgetFriends();
}

TEST_CASE("a player without diamonds cannot thank a friend") {
    Stage stage;
    std::vector<Entity*> people = SettleFighters(Worlds::Instance().Main);
    Befriend(17, "Odo", *people[0]);
    for (int kind : {Param::Grass, Param::Wood, Param::Food, Param::Iron, Param::MagicStone})
        AppData::SubPoint(kind, AppData::GetPoint(kind));
    // Takes the diamonds away too, so neither way of paying is left.
    MyCoin::GetInstance().NewGame();
    stage.Open(CreateFriendThank(17, people[0]->resident().town));
    stage.Tap("Say thank you");
    stage.Tap("1");  // diamond
    REQUIRE(stage.top());
    // Instead of a thank-you, a talk opens.
    CHECK(stage.top()->type_ == TYPE_TALK);
    ForgetFriends();
}

TEST_CASE("every fifth thank-you gives a ticket") {
    Stage stage;
    SettleFighters(Worlds::Instance().Main);
    // The steps count towards five: 4 leaves 5 - 4 = 1, and 2 leaves 5 - 2 = 3. The first entry
    // names its type so that the others can be plain braces.
    for (auto [thanks, what] : {std::pair(4, "1 more"), {1, "5 reached"}, {2, "3 more"}}) {
        stage.Open(CreateFriendPresent(thanks));
        CHECK(stage.Shows(what));
        stage.Leave();
    }
}

}  // namespace game
