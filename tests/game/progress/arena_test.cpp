/*
 * Checks how teams and match results travel between realms, and how the arena turns them into
 * ranks, prizes and revenge. MakeTeam builds a small team, which TeamMember writes to bytes and
 * reads back in another world; the same bytes later serve as the team that an opponent has
 * uploaded. The last case follows the whole path: search, read opponents, log an attack, settle
 * and send it, take in defences, then save and load. Saved values, data tables, the clock and the
 * job mode are reached through static calls, so the cases set the values they depend on before
 * they check results.
 */
#include <doctest/doctest.h>

#include "base/clock_time.h"
#include "base/errors.h"
#include "game/ai/character_factories.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/define.h"
#include "game/combat/team.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/param.h"
#include "game/data/pvp_battle_data.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/neighbours.h"
#include "game/online/game_network.h"
#include "game/program/battle_form.h"
#include "game/progress/pvp_battle_system.h"

using namespace game;
using AppData::Saved;
using Slot = PvPBattleSystem::PvPCache;
using MatchLog = PvPBattleSystem::MatchLog;

namespace {

// A fighter, and the monster from the fighter's house.
TeamMember MakeTeam(World& world) {
    Entity& human = *world.CreateHuman({.job = 3, .at = Location(5, 5), .gender = 1, .level = 7});
    human.equip().SetEquipData(EquipComponent::SLOT_WEAPON, 12, false);
    Entity& monster = *world.CreateAllyMonster({.id = 7, .at = Location(5, 5), .maxLevel = 9});
    // The monster leads although it comes second in the list, so a reader that simply took the
    // first entity as leader would be noticed.
    return {&monster, {&human, &monster}};
}

}  // namespace

TEST_CASE("a team can be sent to another realm, and a damaged team is refused") {
    Realm realm;
    TeamMember sent = MakeTeam(realm.world);
    // The level belongs to the entry in the shared table, not to the fighter. Strength is measured
    // while the entry is at level 5 or more and the entry is reset afterwards, so an equal attack
    // value in the other world shows that the level came with the bytes.
    EquipData& arms = Data::equipData.Get(12);
    while (arms.level() < 5) arms.AddExpAndLevelup(arms.maxExp());
    int strength = Param::GetValue(sent.Entities[0], Param::Attack);
    Bytes bytes = sent.UploadSerialize();
    arms.NewGame();  // the other realm has this equipment at level 1
    InputStream in(bytes);
    // After the first number come values equal to the leader's index 1, the team size 2, job 3,
    // gender 1 and weapon 12. Each takes four bytes, so the weapon starts at byte 20; the damage
    // table below relies on these offsets.
    for (int value : {100, 1, 2, 3, 1, 12}) CHECK(in.Get<int32_t>() == value);

    auto world = BattleForm::CreateWorld();
    TeamMember team(*world, bytes, false);
    REQUIRE(team.Entities.size() == 2);
    Entity &human = *team.Entities[0], &monster = *team.Entities[1];
    CHECK(team.Leader == &monster);
    CHECK(&human.world() == world.get());
    CHECK(human.human().jobId == 3);
    CHECK(human.human().gender == 1);
    CHECK(human.equip().dataIds == sent.Entities[0]->equip().dataIds);
    CHECK(Param::GetValue(&human, Param::Attack) == strength);
    CHECK(human.skill().dataIds == sent.Entities[0]->skill().dataIds);
    CHECK(monster.monster().dataId == 7);
    // Looks up each of the sender's parameters by id, so the order within the set does not matter.
    for (size_t i = 0; i < 2; i++)
        for (const Parameter& parameter : *sent.Entities[i]->parameter().paramSet)
            CHECK(team.Entities[i]->parameter()[parameter.id()].storedValue() ==
                  parameter.storedValue());

    // These values are higher than any value in the tables.
    sent.Entities[1]->skill().invocationLevels.at(0) = 99;
    sent.Entities[0]->skill().ExtendSlot(100, 127);
    for (Entity* e : sent.Entities)
        for (Parameter& parameter : *e->parameter().paramSet) parameter.Store(INT_MAX);
    // Values that are too high do not make the team invalid. Reading brings them back into range:
    // invocation level 99 becomes Low, the slots stop at the maximum, and INT_MAX no longer gives
    // huge HP or attack.
    TeamMember boaster(*world, sent.UploadSerialize(), false);
    CHECK(boaster.Entities[1]->skill().GetInvocationLevelAt(0) == InvocationLevel::Low);
    CHECK(boaster.Entities[0]->skill().maxSlotNum == Define::MAX_SKILL_SLOT);
    for (Entity* e : boaster.Entities)
        for (int id : {Param::HP, Param::Attack}) CHECK(e->parameter()[id].value() < 100'000);

    // A team has two people, a third one through the Stern mask, and the ruler after a boss fight,
    // but all monsters of their houses.
    Entities crowd(4, sent.Entities[0]);
    // The same two entities are repeated because only the numbers count here: 4 humans and 20
    // monsters make 24 entries, and all of them must arrive.
    crowd.insert(crowd.end(), 20, sent.Entities[1]);
    CHECK(
        TeamMember(*world, TeamMember(crowd[0], crowd).UploadSerialize(), false).Entities.size() ==
        crowd.size());
    // One more human, the fifth, makes the team invalid.
    crowd.push_back(sent.Entities[0]);
    CHECK_THROWS_AS(TeamMember(*world, TeamMember(crowd[0], crowd).UploadSerialize(), false),
                    MorvoException);

    // Counted before the failing reads and compared after them: a team that is refused halfway
    // must not leave entities behind in the world.
    int living = world->entityManager().entitiesCount();
    // Cuts the bytes at 0, 7, 14 and so on, always short of the full length, so the empty input is
    // tried as well as cuts in the middle of a number.
    for (size_t length = 0; length < bytes.size(); length += 7)
        CHECK_THROWS_AS(TeamMember(*world, {bytes.begin(), bytes.begin() + int(length)}, false),
                        MorvoException);
    struct {
        size_t at;
        int value;
    } constexpr kWrong[] = {{4, -1},     {8, 0},  {8, 1 << 30}, {12, 9999},
                            {12, 19999}, {16, 2}, {20, -1}};
    for (auto [at, value] : kWrong) {
        CAPTURE(at);
        CAPTURE(value);
        Bytes damaged = bytes;
        // Writes the value with its highest byte first, as the stream reads it: 9999 is 0x270F and
        // becomes 00 00 27 0F.
        for (size_t i = 0; i < 4; i++) damaged[at + i] = uint8_t(value >> (24 - 8 * i));
        CHECK_THROWS_AS(TeamMember(*world, damaged, false), MorvoException);
    }
    CHECK(world->entityManager().entitiesCount() == living);
    world->Destroy();
}

TEST_CASE("the information that is stored about a match") {
    Realm realm;
    using Info = BattleLog::BattleLogInfo;
    CHECK(BattleLog::MakeInfo({}, "Ann", 2, 0, 0) == "cn|Ann,2\njb|0,0,0,1\nrs|0,0");
    // Only the last comma separates the rank, so the name is "Ann,the Tall" and its own comma
    // turns into a space. The unknown key xx and the rs line with a single number do not spoil the
    // other fields.
    Info info("cn|Ann,the Tall,3\njb|2,1,5,43\nxx|1\nrs|4");
    CHECK(info.name_ == "Ann the Tall\b");  // an older version allowed commas in names
    CHECK(info.rank_ == 3);
    CHECK(info.owerJobId_ == 2);
    CHECK(info.win_ == 0);
    // A job that does not exist falls back to 0, and the empty name and the letter in the result
    // do not make reading fail.
    CHECK(Info("cn|\njb|999,0,0,0\nrs|x,1").owerJobId_ == 0);
    // A name of 400 letters is dropped entirely rather than cut, and a rank beyond the table
    // becomes its last index.
    Info boaster("cn|" + std::string(400, 'A') + ",2147483647");
    CHECK(boaster.name_ == "");
    CHECK(boaster.rank_ == Data::pvPBattleData.size() - 1);

    constexpr int64_t kHour = 3'600'000;
    BattleLog log(BattleLog::Defence);
    // An attack from 23 hours ago must leave more than half an hour for revenge. The wide margin
    // absorbs the time that passes during the test.
    log.timestamp_ = AppData::GetTimeMillis() - 23 * kHour;
    CHECK(log.GetRevangeRemainTime() > kHour / 2);
    // The timestamp stays as it is; the result alone ends the time for revenge.
    log.result_ = 1;
    CHECK(log.GetRevangeRemainTime() == 0);
}

TEST_CASE("points change the arena rank between its lowest and highest value") {
    Realm realm;
    // These are references into the saved data, so they show what AddPvPBattlePoint writes there.
    int32_t &stage = Saved(AppData::SAVEI_PVP_BATTLE_RANK_STAGE),
            &points = Saved(AppData::SAVEI_PVP_BATTLE_RANK_POINT);
    int last = Data::pvPBattleData.size() - 1;
    const PvPBattleData &first = Data::pvPBattleData.Get(1), &top = Data::pvPBattleData.Get(last);
    // A change moves the stage by one at most, and points start again from 0 there: with border -
    // 1 points, a gain of 5 gives stage 2 with 0 points, not 4. Where no further stage exists,
    // points stop at the border: at -levelDownBorder in stage 1 and at levelUpBorder in the last
    // one.
    struct {
        int stage, points, change, newStage, newPoints;
    } const kCases[] = {
        {1, 5, 3, 1, 8},
        {1, first.levelUpBorder - 1, 5, 2, 0},
        {1, 0, -9999, 1, -first.levelDownBorder},
        {2, 0, -9999, 1, 0},
        {last, 0, 9999, last, top.levelUpBorder},
    };
    for (const auto& c : kCases) {
        CAPTURE(c.stage);
        CAPTURE(c.change);
        stage = c.stage, points = c.points;
        PvPBattleSystem::AddPvPBattlePoint(c.change);
        CHECK(stage == c.newStage);
        CHECK(points == c.newPoints);
    }
    CHECK(Saved(AppData::SAVEI_BEST_PVP_BATTLE_RANK) == last);
}

TEST_CASE("the place in the ranking decides the prize of the day") {
    // Among 100 entrants, places up to 5 give rank 6, places 6 to 20 give 5, and place 21 gives 4.
    // In small fields the share alone does not decide: first of 5 still gets 6, while second of
    // 10, the same fifth of the field, gets 5. The last place gets 0.
    struct {
        int place, entrants, rank;
    } constexpr kCases[] = {{1, 100, 6},  {5, 100, 6},  {6, 100, 5}, {20, 100, 5},
                            {21, 100, 4}, {91, 100, 0}, {1, 5, 6},   {3, 5, 4},
                            {7, 7, 0},    {2, 10, 5},   {4, 10, 4},  {100, 100, 0}};
    for (auto [place, entrants, rank] : kCases) {
        CAPTURE(place);
        CAPTURE(entrants);
        CHECK(BattleScoreSystem::GetTreasureRank(place, entrants) == rank);
    }
}

TEST_CASE("scores wait while the day of the ranking changes, at any local time") {
    // In seconds, kChange is 15:00 UTC, and adding whole days keeps that hour. Scores are closed 4
    // minutes before and after it and open again at 6. Nine hours later it is midnight in UTC,
    // which must not close them.
    constexpr int64_t kChange = 1'522'508'400, kDay = 86'400, kMinute = 60;
    for (auto [minutes, isOpen] : {std::pair(-6, true), std::pair(-4, false), std::pair(4, false),
                                   std::pair(6, true), std::pair(9 * 60, true)}) {
        CAPTURE(minutes);
        // SetTime takes milliseconds, hence the factor of 1000.
        ClockTime::SetTime(1000 * (kChange + 3000 * kDay + minutes * kMinute));
        CHECK(BattleScoreSystem::IsEnabledTime() == isOpen);
    }
    // The time set above is shared, so it is dropped before other cases run.
    ClockTime::Destroy();
}

TEST_CASE("the arena remembers the team that was chosen last, whatever its town") {
    FirstTown realm(2);
    auto& arena = realm.world.system<PvPBattleSystem>();
    CHECK_FALSE(arena.TownOfLastTeam());
    const Entities& towns = realm.world.system<TownSystem>().towns();
    // Going back to the first town shows that the latest choice counts, not the newest town or the
    // first entry.
    for (Entity* town : {towns[0], towns[1], towns[0]}) {
        Entity& fighter = realm.world.CreateHuman({.job = 39, .at = At(*town->town().townhall)})
                              ->AddResident({.town = town});
        arena.SetPvPMember(town->id(), {&fighter});
        CHECK(arena.TownOfLastTeam() == town);
    }
}

TEST_CASE("two players find and fight each other through the service") {
    Realm realm;
    Neighbours online;
    auto& arena = realm.world.system<PvPBattleSystem>();
    TeamMember team = MakeTeam(realm.world);
    team.Leader = team.Entities[0];
    Identity odo = online.others.Join("Odo"), maude = online.others.Join("Maude");
    int odoId = std::stoi(odo.friendId), maudeId = std::stoi(maude.friendId);

    // Odo's row holds his team under d2, the field that ReadOpponents turns into dispTeam_.
    GameDataRecord row(odoId, 0, "is_alive=1,reg_friend=1,v4=2");
    row.Add("s1", "win,3|lose");
    row.Add("d2", team.UploadSerialize());
    REQUIRE(online.others.Code(odo, "gamedata.php?mode=set", Players::Body(row)) == 0);

    // The last opponent comes again only if nobody else is there.
    Saved(AppData::SYSSAVEI_LAST_PVP_FRIEND_ID) = odoId;
    CHECK(online.Ask(GameNetwork::GetSearchPvPDataList(3)).rows.size() == 1);
    Saved(AppData::SYSSAVEI_LAST_PVP_FRIEND_ID) = 0;

    // Maude's team is invalid, so it is not offered as an opponent.
    REQUIRE(online.others.Set(maude, maudeId, "is_alive=1,reg_friend=1,v4=2,d2=x") == 0);
    auto found = arena.ReadOpponents(online.Ask(GameNetwork::GetSearchPvPDataList(3)));
    REQUIRE(found.size() == 1);
    CHECK(found[0].friendId == odoId);
    CHECK(found[0].name == "Odo\b");
    CHECK(found[0].dispTeam_->Entities.size() == 2);
    Bytes unpackable = Players::Body(GameDataRecord(maudeId, 0, "d2=x"));
    unpackable.at(unpackable.size() - 2) = 1;  // marked as compressed, which is wrong
    REQUIRE(online.others.Code(maude, "gamedata.php?mode=set", unpackable) == 0);
    // A row that cannot be unpacked is left out by itself, and Odo is still found.
    CHECK(arena.ReadOpponents(online.Ask(GameNetwork::GetSearchPvPDataList(3))).size() == 1);

    // An attack is sent once, also if the first request fails. Then Odo can see it.
    arena.AddMatchOffenceLog(team, found[0]);
    arena.SetPvPCacheData(found[0], Slot::Versus);
    // The stage is fixed first, so that the points for this win can be worked out with GetExp
    // before the match is settled.
    Saved(AppData::SAVEI_PVP_BATTLE_RANK_STAGE) = 1;
    int points = PvPBattleData::GetExp(true, 1, 2);
    Jobs::SetImmediate(true);
    auto& tables = online.others.service.players;
    // During maintenance the service refuses the request. The player still gets the points, but
    // sendLog_ stays false, which lets SendMatch try again later.
    tables.Ask("INSERT INTO settings VALUES ('maintenance', 'Painting')");
    CHECK(arena.SettleMatch(true) == points);
    Jobs::Update();
    CHECK(!arena.GetPvPLogData(MatchLog::Offence)[0].sendLog_);
    tables.Ask("DELETE FROM settings WHERE name = 'maintenance'");
    arena.SendMatch();
    Jobs::Update();
    CHECK(arena.GetPvPLogData(MatchLog::Offence)[0].sendLog_);
    // Sends the same log a second time; the service must still hold one match.
    online.Ask(GameNetwork::ConnectArenaLogInsert(arena.GetPvPLogData(MatchLog::Offence)));
    auto matches = tables.Ask("SELECT defender, won, attacker_score FROM matches");
    REQUIRE(matches.size() == 1);
    CHECK(matches[0].Int(0) == odoId);
    CHECK(matches[0].Int(1) == 1);
    CHECK(matches[0].Int(2) == points);

    // Odo takes revenge and wins; Maude and Finn lose.
    int self = MorvoService::GetInstance().GetFriendIdInt();
    // Reports a match in which the given player attacked this one, so a win for the attacker is a
    // defeat in defence here.
    auto attack = [&](const Identity& who, bool wins) {
        return online.others.Code(who,
                                  "arena_log.php?mode=add" + MakeQuery("friendid", who.friendId) +
                                      MakeQuery("vs_friendid", self) + MakeQuery("key", 0) +
                                      MakeQuery("info", "cn|Odo,2") + MakeQuery("result", wins) +
                                      MakeQuery("my_score", 0) + MakeQuery("vs_score", 0),
                                  Bytes());
    };
    REQUIRE(attack(odo, true) == 0);
    REQUIRE(attack(maude, false) == 0);
    REQUIRE(attack(online.others.Join("Finn"), false) == 0);
    List<BattleLog> defences = online.Ask(GameNetwork::ConnectArenaLogList(0));
    REQUIRE(defences.size() == 3);
    int saves = AppData::Get().saveLine_;
    arena.TakeDefences(defences);
    // Nothing may be saved yet: the answer can arrive while a screen still has a reward to give.
    CHECK(AppData::Get().saveLine_ == saves);
    CHECK(AppData::IsReservedAutoSave());
    // Maude and Finn lost their attacks, which makes two defences won; Odo's win is the one lost.
    // Only he becomes a target for revenge.
    CHECK(Saved(AppData::SAVEI_PVP_DEF_WIN_COUNT) == 2);
    CHECK(Saved(AppData::SAVEI_PVP_DEF_LOSE_COUNT) == 1);
    CHECK(arena.IsRevengeTarget(odoId));
    CHECK(!arena.IsRevengeTarget(maudeId));
    // The newest defence comes first, and asking again from its timestamp brings nothing, so no
    // match is counted twice.
    int64_t newest = arena.GetPvPLogData(MatchLog::Defence)[0].timestamp_;
    CHECK(online.Ask(GameNetwork::ConnectArenaLogList(newest)).empty());

    arena.SetPvPMember(4711, team.Entities);
    realm.Load(realm.Save());
    // The system is fetched again, because arena was taken from the world before loading.
    auto& loaded = realm.world.system<PvPBattleSystem>();
    CHECK(loaded.GetPvPLogData(MatchLog::Defence)[0].timestamp_ == newest);
    CHECK(loaded.IsRevengeTarget(odoId));
    loaded.ProcessPvPRevenge(odoId);
    CHECK(!loaded.IsRevengeTarget(odoId));
    // The job mode is shared, so it is switched back for other cases.
    Jobs::SetImmediate(false);
}
