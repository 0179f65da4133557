// Parties in caves.
#include <doctest/doctest.h>

#include "base/cell_util.h"
#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/ai/recover.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/dungeon_conquest_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/monster_system.h"
#include "game/common/form_manager.h"
#include "game/common/save_keys.h"
#include "game/data/dungeon_data.h"
#include "game/data/equip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/ecs/components.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/event_type.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/friends.h"
#include "game/map/destruct_system.h"
#include "game/program/game_form.h"
#include "game/progress/event_scripts.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/owner_player_system.h"
#include "game/view/info_system.h"
#include "game/view/popup_bar.h"
#include "game/view/projection.h"
#include "language/language.h"

using namespace game;

namespace {

using Human = HumanComponent;
using C = DungeonConquest;

// A cave near a town, and two people with the same strength.
struct Cave : FirstTown {
    // Tries places ever farther from the townhall, from ten cells on, because the ground may
    // refuse a cave. The strength is used for health, attack, defense and dexterity alike and so
    // decides the outcome: the tests win with 900 and lose with 1.
    explicit Cave(int strength) {
        Location hall = At(*town().town().townhall);
        for (int away = 10; caves().empty(); away++)
            world.system<EnemyBaseSystem>().PlaceDungeon({hall.x - away, hall.y});
        while (people.size() < 2) {
            Entity& e = *world.CreateHuman({.job = 1, .at = hall, .town = &town()});
            e.AddResident({.town = &town()});
            for (auto id : {Param::HP, Param::Attack, Param::Defense, Param::Dexterity})
                e.parameter()[id].Set(strength, strength, true);
            people.push_back(&e);
            ids.push_back(e.id());
        }
    }
    DungeonConquestSystem& system() { return world.system<DungeonConquestSystem>(); }
    const std::vector<std::shared_ptr<C>>& caves() { return system().conquests(); }
    // Only valid while there is a cave, since at() throws on an empty list. A finished run
    // disappears, so callers ask caves().empty() first.
    C& run() { return *caves().at(0); }

    // The members must be entered before the conquest starts. A second call would enter the same
    // people again.
    void Send() {
        for (const Entity* e : people) run().memberIds.push_back(e->id());
        system().StartConquest(run());
    }
    // Puts everybody into the state and phase of somebody who waits at the entrance, and then
    // starts the advance directly.
    void Enter() {  // without the way there
        Send();
        for (Entity* e : people) e->ai().state = Human::STATE_CONQUERING, e->ai().phase = 2;
        system().StartAdvancing(run());
    }
    // Updates only the conquest; everything else stands still.
    bool RunAlone(int most, auto until) {
        // The condition is asked before each update, so nothing moves if it already holds. The
        // result tells whether it was reached or the updates ran out.
        for (; most > 0 && !until(); most--) system().Update(0);
        return until();
    }
    int Count(int componentType) { return world.GetSubSet(componentType).count(); }

    // The state of the cave, the party and the things that were found.
    Bytes Tell() {
        // Everything is written into one row of bytes, so two runs can be compared at once. The
        // people are found by id, because the pointers in people do not survive a load.
        SaveWriter story;
        story(Count(ComponentType::Treasure), system());
        for (int64_t id : ids) {
            Entity& e = *world.GetEntity(id);
            story(*e.parameter().paramSet, e.human(), e.hasInvisible(), int(e.ai().scripts.size()));
        }
        return story.bytes();
    }

    // These pointers belong to the world as it was built. After a load only the ids are of use.
    Entities people;
    std::vector<int64_t> ids;
};

}  // namespace

TEST_CASE("a cave opens on free ground, never under a shop or over another cave") {
    FirstTown realm;
    Location at = At(*realm.town().town().townhall);
    auto& caves = realm.world.system<EnemyBaseSystem>();
    // Moves away from the townhall cell by cell until a cave is accepted, so at ends on the place
    // of that cave.
    do at.x--;
    while (!caves.PlaceDungeon(at));
    // One column to the left or right still overlaps the cave, and the same place does so
    // completely.
    for (int beside : {-1, 0, 1}) CHECK_FALSE(caves.PlaceDungeon({at.x + beside, at.y}));
    // Five columns on, the new cave would be clear of the old one, so only the shop can be the
    // reason for the refusal.
    at.x -= 5;
    REQUIRE(ChipPlaceSystem::PlaceChip(realm.world, {.xi = at.x,
                                                     .yi = at.y,
                                                     .chip = &FirstTown::Chip("職業案内所"),
                                                     .constructEnd = true,
                                                     .force = true,
                                                     .skipConstruction = true}));
    CHECK_FALSE(caves.PlaceDungeon(at));
}

TEST_CASE("the character of a friend joins, fights, and gets thanks at the end") {
    Cave realm(900);
    constexpr int kOdo = 17;
    Befriend(kOdo, "Odo", *realm.people[0]);
    // The friend has to be entered before the party goes in, because the queue of fighters is
    // complete after that. The champion then stands behind the two residents, at position 2.
    realm.run().friendIds = {kOdo};
    realm.Enter();
    REQUIRE(realm.run().memberQueue.size() == 3);
    auto& queue = realm.run().memberQueue;
    const Entity* champion = queue[2].entity();
    CHECK(champion->ownerPlayer().friendId == "17");
    // The champion stays the same, also if Odo ends the friendship or chooses another one.
    MyFriend::GetInstance().RefreshFriendList({});
    GameFriendManager::GetInstance().RemoveNotFriend();
    CHECK(queue[2].entity() == champion);
    // The same friend now offers another character. The run must keep the one it started with.
    Befriend(kOdo, "Odo", *realm.people[1]);
    CHECK(queue[2].entity() == champion);
    // The residents fall at the first blow that hits them, which leaves the rest of the cave to
    // the champion.
    for (int i : {0, 1}) queue[size_t(i)].battler->hp = 1;  // the friend may act first
    CHECK(realm.RunAlone(20'000, [&] { return realm.run().state == C::Completed; }));
    CHECK(FormManager::GetInstance().GetSubForm(TYPE_FRIEND_THANK));
    // The news name the champion if all others fell.
    auto& bars = realm.world.system<InfoSystem>();
    // The bars are emptied here, so that the news of the victory is found in the first one.
    bars.Init(realm.world);
    // With no health left neither resident can be named as the winner. Both get the same other
    // name, so a wrong choice would show in the text.
    for (Entity* e : realm.people) Param::SetValue(e, Param::HP, 0), e->human().name = "Ann";
    // The form exists only for this single update, in which the completed cave disappears and its
    // news is written.
    AppData::Get().frmGame_ = std::make_shared<GameForm>();
    realm.system().Update(0);
    AppData::Get().frmGame_ = nullptr;
    auto news = bars.CreatePopup(Language::LT("<0>さん  洞窟撃破!", champion->human().name));
    REQUIRE(bars.GetPopupBar(0));
    CHECK(bars.GetPopupBar(0)->Equals(*news));
    CHECK(realm.caves().empty());
    // Screens and friends are kept outside the realm and would otherwise reach the next test.
    FormManager::GetInstance().Clear();
    ForgetFriends();
}

TEST_CASE("a friend's champion who stays here loses neither gear nor lives") {
    Cave realm(900);
    // Looks for a real weapon whose stock is not full. With a full stock, a piece that is returned
    // by mistake might not change the number.
    const EquipData& sword = *Data::equipData.First([](const EquipData& piece) {
        return piece.category == EquipData::CATEGORY_WEAPON && piece.stock() < piece.maxStock() &&
               !piece.Check(EquipData::FLAG_EMPTY);
    });
    realm.people[0]->equip().SetEquipData(EquipComponent::SLOT_WEAPON, sword.id, false);
    // The original has one life, which makes the -1 of the guest a clear difference and not a
    // copied value.
    Param::SetValue(realm.people[0], Param::Life, 1, true);
    Befriend(17, "Odo", *realm.people[0]);
    Entity* guest = realm.world.system<OwnerPlayerSystem>().AddRandomFriendResident(
        At(*realm.people[0]), &realm.town());
    REQUIRE(guest);
    CHECK(guest->equip().weapon()->id == sword.id);
    CHECK(Param::GetValue(guest, Param::Life) == -1);  // falls as often as needed
    int stock = sword.stock();
    // The guest only wears a copy of the gear. If he were treated like a resident, his sword would
    // now go to the stock of the player.
    AISystem::RemoveResident(*guest, {});
    CHECK(sword.stock() == stock);
    ForgetFriends();
}

TEST_CASE("a beaten cave leaves the land as it was") {
    Cave realm(1);
    constexpr int kSnow = 40;
    // Five cells away in both directions, this place is clear of the cave that the realm already
    // has.
    Location at = At(*realm.caves().front()->dungeon());
    at = {at.x - 5, at.y - 5};
    // Returns a reference to the id of the ground, so the same function serves to lay the snow and
    // to read it later.
    auto ground = [&](Location cell) -> int& {
        return MapSystem::GetMapChip(realm.world, cell.x, cell.y, false)->mapChip().dataId;
    };
    std::vector<Location> cells = CellUtil::GetRange(at.x, at.y, 2, 2, Direction::DOWN);
    for (Location cell : cells) ground(cell) = kSnow;
    REQUIRE(realm.world.system<EnemyBaseSystem>().PlaceDungeon(at));
    DestructSystem::DestructChip(realm.world, {.xi = at.x, .yi = at.y});
    // All four cells must get back the ground they had before the cave, and not some common kind
    // of ground.
    for (Location cell : cells) CHECK(ground(cell) == kSnow);
}

TEST_CASE("a party in a cave is shown in a window that covers the marks on monsters behind it") {
    Cave realm(900);
    // The points below are distances in pixels from the entrance on the screen. A negative y is
    // above it.
    Pos door = AppData::ToScreenPos(realm.run().dungeon(), true);
    auto covers = [&](int x, int y) {
        return realm.system().IsBehindWindow({door.x + x, door.y + y});
    };
    // The same point is asked again after the party has gone in, which shows that only a party
    // makes the window appear.
    CHECK_FALSE(covers(0, -60));
    Location entrance = At(*realm.run().dungeon());
    CHECK_FALSE(realm.system().HasParty(entrance));
    realm.Enter();
    CHECK(realm.system().HasParty(entrance));  // no other number is drawn there
    CHECK(covers(0, -60));
    // A mark counts as covered even if only a part of it is behind the window. Farther right, at
    // the entrance itself and high above, nothing is covered.
    CHECK(covers(-70, -60));  // half of the mark
    CHECK_FALSE(covers(90, -60));
    CHECK_FALSE(covers(0, 0));
    CHECK_FALSE(covers(0, -120));
}

TEST_CASE("two go through a cave and come home") {
    Cave realm(900);
    List<int> found;
    realm.Send();
    for (int i = 0; i < 20'000 && !realm.caves().empty(); i++) {
        // The list belongs to the run and is gone when the cave is. It is copied whenever it has
        // grown, so the last copy holds everything that was found.
        if (found.size() < realm.run().gotTreasureDataIds.size())
            found = realm.run().gotTreasureDataIds;
        realm.Run(1);
    }
    REQUIRE(realm.caves().empty());
    CHECK(realm.world.system<EnemyBaseSystem>().EnumerateDungeons(false).empty());
    CHECK(AppData::Saved(AppData::SAVEI_DUNGEON_VICTORY_COUNT) == 1);
    CHECK(found.size() >= 2);
    // Two unhurt people would have 200 percent together, so less means that the cave has cost at
    // least one of them some health.
    int health = 0;
    for (Entity* e : realm.people) health += Param::GetRate(e, Param::HP);
    CHECK(health < 200);  // in percent
    realm.Run(60);
    // Each chest on the map strikes out one find of the same kind. If two equal things were found,
    // two chests are needed, and chests of other kinds are ignored.
    for (const Entity& chest : realm.world.GetSubSet(ComponentType::Treasure))
        if (int at = IndexOf(found, chest.treasure().dataId); at != -1)
            found.erase(found.begin() + at);
    CHECK(found.empty());
    for (const Entity* e : realm.people) {
        CHECK_FALSE(e->hasInvisible());
        CHECK_FALSE(e->human().Check(Human::FLAG_CONQUEST));
    }
}

TEST_CASE("whoever fights in a cave shows the health of the fight, and leaves for no spring") {
    Cave realm(900);
    realm.Enter();
    Entity& ann = *realm.people[0];
    auto& fighter = *realm.run().memberQueue[0].battler;
    // Everybody starts with 900, so this stops at the first wound. The person outside must then
    // show the same health as the fighter inside.
    REQUIRE(realm.RunAlone(20'000, [&] { return fighter.hp < 900; }));
    CHECK(Param::GetValue(&ann, Param::HP) == fighter.hp);
    // With one point of health he would have every reason to recover, but his part in the
    // expedition comes first.
    Param::SetValue(&ann, Param::HP, 1);
    CHECK_FALSE(Ai::CanChangeToRecoveryState(ann));
}

TEST_CASE("somebody who is sent exploring during an expedition leaves after it has ended") {
    Cave realm(999);
    realm.Send();
    Entity& ann = *realm.people[0];
    Location there = At(*realm.run().dungeon());
    realm.Run(20);
    // The order reaches her on the way to the cave, and a fight interrupts her as well. Afterwards
    // she must return to the expedition, and the wish to explore is kept until that is cancelled.
    DispatchAreaSelectSystem::SendOut(ann, {there.x, there.y + 5});
    Entity& beast = *realm.world.CreateEnemyMonster(
        {.id = (*Data::monsterData.begin()).id, .at = At(ann), .dir = 1}, nullptr, {});
    REQUIRE(AISystem::StartBattle(ann, beast));
    // Ends the fight without waiting for blows.
    Param::SetValue(&beast, Param::HP, 0);
    realm.Run(30);
    CHECK(ann.ai().state == Human::STATE_CONQUERING);
    realm.system().CancelConquest(realm.run());
    CHECK(ann.ai().priorityState == Human::STATE_EXPLORE);
}

TEST_CASE("the blow that beats a monster in a cave counts for the score of the day, too") {
    Cave realm(9000);  // one blow is enough for each of them
    AppData::SetStartFlag(AppData::DailyRankingStart, true);
    // The score is shared by all realms, so it must start at zero here.
    BattleScoreSystem::ResetBattleScore();
    // A tenth of the health of each monster is what its defeat can bring. The sum is taken before
    // the party goes in, while the whole queue is still ahead.
    int points = 0;
    for (const auto& ahead : realm.run().dungeonObjectQueue)
        if (ahead.battler) points += ahead.battler->hp / 10;
    REQUIRE(points > 10);
    realm.Enter();
    REQUIRE(realm.RunAlone(20'000, [&] { return realm.caves().empty(); }));
    // Each monster falls at one blow, so there would be hardly any points if the deciding blow
    // were left out. Half is enough for the check because wounds of the party are subtracted.
    CHECK(BattleScoreSystem::GetBattleScore() > points / 2);  // minus the damage taken
}

TEST_CASE("somebody who was just sent exploring goes to the cave first") {
    Cave realm(900);
    Location hall = At(*realm.town().town().townhall);
    Entity& e = *realm.people[0];
    DispatchAreaSelectSystem::SendOut(e, {hall.x, hall.y + 12});
    realm.Send();
    // Overwrites what the start of the conquest has set, so that he has to find his way back to
    // the expedition by himself.
    e.ai().state = e.ai().priorityState = Human::STATE_EXPLORE;  // he can leave his workshop
    // The whole world runs here, because the people really have to walk to the cave.
    for (int i = 0; i < 3000 && !realm.run().isInside(); i++) realm.Run(1);
    CHECK(realm.run().isInside());
}

TEST_CASE("a lookout is not sent exploring, also during a fight") {
    Cave realm(900);
    realm.people[1]->human().FlagOn(Human::FLAG_LOOKOUT);
    realm.Enter();
    // Being in a cave does not forbid the order by itself. Only the lookout is refused.
    CHECK(DispatchSystem::CanDispatch(*realm.people[0]));
    CHECK_FALSE(DispatchSystem::CanDispatch(*realm.people[1]));
}

TEST_CASE("a run that is saved in any state has the same result as one without a save") {
    // A way through the cave and the states in which it is interrupted. Each state must occur with
    // the given strength: nobody is knocked out for good with 900, and FadeShift is looked for
    // where one floor follows another.
    struct Journey {
        std::string what;
        int strength;
        bool endless;
        std::vector<int> states;
    };
    const Journey journeys[] = {
        {"won",
         900,
         false,
         {C::Advancing, C::EnemyAppearing, C::Battling, C::MemberAttacking, C::EnemyAttacking,
          C::EnemyKnockedOut, C::GettingExp, C::GettingTreasure, C::Victory, C::Completed}},
        {"lost", 1, false, {C::MemberKnockedOut, C::FormationToFront, C::Lose}},
        {"endless", 900, true, {C::FadeShift}},
    };
    constexpr int kLong = 20'000, kFloors = 3;
    for (const Journey& journey : journeys)
        for (int state : journey.states) {
            CAPTURE(journey.what);
            CAPTURE(C::ToString2(state));
            Cave realm(journey.strength);
            // The kind of cave has to be changed before the party enters.
            if (journey.endless) realm.run().dataId = C::PickEndless().id;
            realm.Enter();
            REQUIRE(realm.RunAlone(kLong, [&] { return realm.run().state == state; }));
            // Plays to the end from wherever the run is. The seed is set here, so both calls meet
            // the same chances. A run is over if the cave is gone, if it waits for a new party,
            // or, as the endless cave goes on, at the third floor.
            auto finish = [&] {
                Random::Seed(7);
                REQUIRE(realm.RunAlone(kLong, [&] {
                    return realm.caves().empty() || realm.run().state == C::None ||
                           realm.run().travelDepth == kFloors;
                }));
                return realm.Tell();
            };
            // The variables are set from left to right, so the save is made before the first run
            // changes anything. The second run then starts from that save.
            Bytes saved = realm.Save(), uninterrupted = finish();
            realm.Load(saved);
            // With the second pair of parentheses doctest sees a plain truth value and need not
            // print the bytes.
            CHECK((finish() == uninterrupted));
        }
}

TEST_CASE("chests from the endless cave stay until somebody fetches them") {
    Cave realm(900);
    realm.run().dataId = C::PickEndless().id;
    realm.Enter();
    realm.Run(20);
    // Two finds are entered by hand, so the number of chests to expect is known. Then the whole
    // party is removed, and the cave has to give them out without it.
    realm.run().gotTreasureDataIds = {0, 0};
    for (Entity* e : realm.people) AISystem::RemoveResident(*e, {});
    realm.RunAlone(20'000, [&] { return realm.caves().empty(); });
    // Only chests that can be gathered and last for more than a million frames are counted, which
    // leaves out those that vanish soon.
    int chests = 0;
    for (const Entity& chest : realm.world.GetSubSet(ComponentType::Treasure))
        chests += chest.hasGatherable() && chest.gatherable().lifeFrame > 1'000'000;
    CHECK(chests == 2);
}

TEST_CASE("each floor of the endless cave has stronger monsters") {
    Cave realm(900);
    realm.run().dataId = C::PickEndless().id;
    realm.Enter();
    int last = 0;
    for (int floor = 2; floor < 5; floor++) {
        // Stops as soon as the next floor is reached. The level there is compared with that of the
        // floor before, and staying equal is not enough.
        REQUIRE(realm.RunAlone(20'000, [&] { return realm.run().travelDepth == floor; }));
        CHECK(realm.run().level > last);
        last = realm.run().level;
    }
}

TEST_CASE("a floor has one thing in each place, and ends with a boss and a chest") {
    Cave realm(1);
    // This entry demands more monsters than its places allow, and more than any other sensible
    // maximum, so the upper limit is not checked for it below.
    DungeonData& greedy = Data::dungeonData.Get(0);
    greedy.minEnemyHitCount = 99;  // more than there is space for
    C floor;
    for (const DungeonData& data : Data::dungeonData)
        for (int i = 0; i < 20; i++) {
            CAPTURE(data.name);
            floor.dataId = data.id;
            floor.level = 3;
            // The same object is filled twenty times for each cave, so the things of the last
            // round have to go first.
            floor.dungeonObjectQueue.clear();
            floor.PlaceDungeonObjects();
            const auto& ahead = floor.dungeonObjectQueue;
            int monsters = 0;
            // Each thing is compared with the one before it. A strict rise means that the queue is
            // in order and no place is used twice. The count takes the earlier one of each pair
            // and so never reaches the chest at the end.
            for (size_t at = 1; at < ahead.size(); at++) {
                CHECK(ahead[at - 1].distanceRate() < ahead[at].distanceRate());
                monsters += ahead[at - 1].monster.has_value();
            }
            // Without this the access to the last but one thing could reach outside the queue.
            REQUIRE(ahead.size() > 2);
            CHECK(ahead[ahead.size() - 2].isBoss());
            CHECK(ahead.back().treasure->dataId == data.rewardTreasure);
            if (&data != &greedy) CHECK(monsters - 1 <= data.maxEnemyHitCount);
            // The boss is among the counted monsters, so one is subtracted. A floor must have room
            // for at least 17 others: of the 99 demanded by the first entry, 17 are enough.
            CHECK(monsters - 1 >= std::min(data.minEnemyHitCount, 17));
        }
}

// After any problem nobody may stay hidden, marked, or in a party that no longer exists.
TEST_CASE("nobody is lost when a party ends early") {
    // What happens to a party, where it is at that time, and how many chests must be left. A
    // negative number means that chests are not checked.
    struct Case {
        std::string what;
        int strength;
        bool inside;
        void (*happens)(Cave&);
        int chestsKept;
    };
    // Inside the cave two finds are entered first, so that their rescue can be counted. On the way
    // there is nothing to rescue, and the result must be zero.
    auto demolish = [](Cave& realm) {
        if (realm.run().isInside()) realm.run().gotTreasureDataIds = {0, 0};
        DestructSystem::DestructChip(*realm.run().dungeon(), false, false, false);
    };
    const Case cases[] = {
        {"the entrance falls on those inside", 900, true, demolish, 2},
        {"the entrance falls before they are there", 900, false, demolish, 0},
        {"they are called back", 900, false,
         [](Cave& realm) { realm.system().CancelConquest(realm.run()); }, 0},
        {"the first one dies inside", 900, true,
         [](Cave& realm) { AISystem::RemoveResident(*realm.people[0], {}); }, -1},
        {"one dies on the way", 900, false,
         [](Cave& realm) { AISystem::RemoveResident(*realm.people[0], {}); }, -1},
        {"all are sent away while their chests come out", 900, true,
         [](Cave& realm) {
             // The run has to reach the victory first. Only then are the finds replaced by two
             // known ones and the people sent away.
             REQUIRE(realm.RunAlone(20'000, [&] { return realm.run().state == C::Victory; }));
             realm.run().gotTreasureDataIds = {0, 0};
             for (Entity* e : realm.people) AISystem::RemoveResident(*e, {});
         },
         2},
        {"they are beaten", 1, true, [](Cave&) {}, 0},
    };
    for (const Case& c : cases) {
        CAPTURE(c.what);
        Cave realm(c.strength);
        int chests = realm.Count(ComponentType::Treasure);
        c.inside ? realm.Enter() : realm.Send();
        realm.Run(c.inside ? 100 : 5);
        c.happens(realm);
        // The list is asked first because run() needs a cave. A cave that is still there with the
        // state None has no party any more.
        auto isOver = [&] { return realm.caves().empty() || realm.run().state == C::None; };
        // Inside, the conquest alone is updated, which is much quicker. The loop after it covers
        // the way home, for which the whole world is needed.
        if (c.inside) realm.RunAlone(20'000, isOver);
        for (int i = 0; i < 5'000 && !isOver(); i++) realm.Run(1);
        CHECK(isOver());
        realm.Run(60);
        // Chests that were there before the party set out are subtracted, so only those from the
        // cave count.
        if (c.chestsKept >= 0) CHECK(realm.Count(ComponentType::Treasure) - chests == c.chestsKept);
        for (const Entity* e : realm.people) {
            // Those who died or were sent away have no home to return to, so only the remaining
            // residents are checked.
            if (!IsAlive(e) || !e->hasResident()) continue;
            bool rests = e->ai().state == Human::STATE_DOWN;  // at home, not visible
            CHECK((rests || !e->hasInvisible()));
            CHECK_FALSE(e->human().Check(Human::FLAG_CONQUEST));
            CHECK(e->ai().state != Human::STATE_CONQUERING);
            if (Ai::LiesWounded(*e))  // the stars circle over the own head
                CHECK(e->ai().subject4->position().x == e->position().x);
        }
    }
}

TEST_CASE("a member who is beaten on the way rests at home, and the others go in") {
    Cave realm(900);
    realm.Send();
    realm.Run(5);
    Entity& hurt = *realm.people[0];
    // Health and event are set by hand, which makes the defeat happen on the way without any
    // monster.
    Param::SetValue(&hurt, Param::HP, 0);
    realm.world.Send(EventType::HumanDown, &hurt, nullptr);
    // Ends when the party stops waiting. If it still waited for the beaten one, the updates would
    // run out and the next check would fail.
    for (int i = 0; i < 9'000 && realm.run().state == C::WaitingForMember; i++) realm.Run(1);
    CHECK(realm.run().state == C::Advancing);
    CHECK(realm.run().Members() == Entities{realm.people[1]});
    CHECK_FALSE(hurt.human().Check(Human::FLAG_CONQUEST));
    CHECK(hurt.ai().state != Human::STATE_CONQUERING);
}

TEST_CASE("a monster that goes to the farm no longer fights in the cave") {
    Cave realm(900);
    realm.Enter();
    Entity& puffling =
        *realm.world.CreateAllyMonster({.id = 12, .at = Vector3{}, .dir = 1, .level = 4});
    // The monster joins as the first of the queue and is tied to its entity, so the run can notice
    // when the entity is gone.
    realm.run().memberQueue.insert(
        realm.run().memberQueue.begin(),
        conquest::GameObject::CreateMonster(puffling.monster().data(), 4, &puffling));
    REQUIRE(realm.RunAlone(20'000, [&] { return realm.run().state == C::Battling; }));
    CHECK(realm.run().memberQueue.size() == 3);
    REQUIRE(realm.world.system<MonsterSystem>().AddMonsterToFarmAndDestroy(puffling));
    puffling.Destroy();
    // The condition is never true, so this is exactly one update. It must be enough to drop the
    // missing fighter.
    realm.RunAlone(1, [] { return false; });
    CHECK(realm.run().memberQueue.size() == 2);
    // The farm took the monster in the middle of a battle. The two who are left must be able to
    // finish it.
    CHECK(realm.RunAlone(20'000, [&] { return realm.run().state == C::Victory; }));
}

TEST_CASE("a monster that reaches a higher level in a cave is stronger") {
    Cave realm(900);
    realm.Enter();
    Entity& puffling =
        *realm.world.CreateAllyMonster({.id = 12, .at = Vector3{}, .dir = 1, .maxLevel = 40});
    const MonsterComponent& monster = puffling.monster();
    auto fighter = conquest::GameObject::CreateMonster(monster.data(), 1, &puffling);
    // Only the fighter in the cave is made strong, so that he survives long enough to learn. The
    // entity keeps its own values, and those are checked after the rise.
    fighter.battler->hp = fighter.battler->maxHp = fighter.battler->attack = 900;
    realm.run().memberQueue.insert(realm.run().memberQueue.begin(), fighter);
    REQUIRE(realm.RunAlone(20'000, [&] { return monster.level > 1; }));
    for (int id : {Param::HP, Param::Attack, Param::Defense}) {
        const Parameter& ability = puffling.parameter()[id];
        // Health may be lowered by wounds, so the maximum counts where there is one. The others
        // are compared by their value.
        int value = ability.hasMaxValue() ? ability.maxValue() : ability.value();
        CHECK(value == monster.data().GetParameter(id, monster.level));
    }
}

TEST_CASE("a thing in a cave has the parts that were added") {
    using namespace conquest;
    using enum conquest::ComponentType;
    std::pair<conquest::ComponentType, void (*)(GameObject&)> cases[] = {
        {Battler, [](GameObject& o) { o.battler.emplace(); }},
        {Treasure, [](GameObject& o) { o.treasure.emplace(); }},
        {Projectile, [](GameObject& o) { o.projectile.emplace(); }},
        {Attack, [](GameObject& o) { o.attack.emplace(); }},
    };
    for (auto [type, add] : cases) {
        GameObject object;
        add(object);
        // Count follows the last type, so the loop asks for each of them: the added part must be
        // there and the other ones must not.
        for (int i = 0; i < int(Count); i++)
            CHECK(object.HasComponent(conquest::ComponentType(i)) == (i == int(type)));
    }
}

TEST_CASE("a thing in a cave has one part of each type") {
    using namespace game::conquest;
    GameObject thing;
    // Both calls return the thing itself, so they can be written in a chain.
    thing.AddProjectile({1, 2, 3}, {4, 5, 6}, 7, 8, 9).AddComponent(BattlerComponent{.hp = 5});
    CHECK(thing.projectile->maxHeight == 8);
    CHECK(std::get<BattlerComponent>(*thing.GetComponent(conquest::ComponentType::Battler)).hp ==
          5);
    // A second part of the same type is refused with an exception and does not replace the first,
    // which keeps its 5 points.
    CHECK_THROWS(thing.AddComponent(BattlerComponent{.hp = 6}));
    CHECK(thing.battler->hp == 5);
    // Removing one part must leave the others alone, so the projectile is still there.
    thing.RemoveComponent(conquest::ComponentType::Battler);
    CHECK_FALSE(thing.GetComponent(conquest::ComponentType::Battler));
    CHECK(thing.HasComponent(conquest::ComponentType::Projectile));
}
