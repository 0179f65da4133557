// Fights on the map of the realm, in single blows.
#include <doctest/doctest.h>

#include "game/ai/ai_system.h"
#include "game/ai/character_factories.h"
#include "game/combat/battle_formulas.h"
#include "game/combat/battle_score_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/monster_system.h"
#include "game/combat/projectile_physics_system.h"
#include "game/combat/skill_system.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/fixture/town.h"
#include "game/fixture/village.h"
#include "game/progress/event_scripts.h"

using namespace game;

namespace {

// The two values that differ between fighters. Arm gives the same fixed values to everybody for
// the rest.
struct Stats {
    int hp, attack;
};
constexpr int kAgility = 25;  // a blow every 52 updates: 1 to stand, 31 to wait, 20 to swing

// Replaces whatever a fighter got at his creation, so that the outcome depends on health and
// attack alone: no defense, no luck, no skills and no equipment. Both sides get the same agility
// and therefore strike in the same update. Skills that a test needs must be added afterwards,
// because they are removed here.
void Arm(Entity& e, Stats stats) {
    ParamSet& set = *e.parameter().paramSet;
    // The maximum goes first, so that the health stored next lies within it.
    set[Param::HP].SetMaxValue(stats.hp);
    set[Param::HP].Store(stats.hp);
    for (auto [id, value] : {std::pair{int(Param::Attack), stats.attack},
                             {int(Param::Defense), 0},
                             {int(Param::Agility), kAgility},
                             {int(Param::Luck), 0},
                             {int(Param::Dexterity), 0}}) {
        set[id].SetMaxValue(Parameter::NO_LIMIT);
        set[id].Store(value);
    }
    // Monsters may lack skills or equipment, so the parts are asked for before they are used.
    if (e.hasSkill()) e.skill().RemoveAllSkills(e, true);
    if (e.hasEquip())
        for (int slot = 0; slot < EquipComponent::SLOT_END; slot++) e.equip().SetEquipEmpty(slot);
}

// The cell is counted from Town::kCorner, so {2, 1} means two more in x and one more in y. The
// flag is passed on to the creation, because a boss has to be one from the start. The world owns
// the monster, and the caller gets a reference.
Entity& Wild(Town& town, Location cell, Stats stats, int flag = 0) {
    Location at{Town::kCorner.x + cell.x, Town::kCorner.y + cell.y};
    Entity& e = *town.world.CreateEnemyMonster({.id = 0, .at = at, .maxLevel = 1000, .flag = flag},
                                               nullptr, {0, 0});
    Arm(e, stats);
    return e;
}

// Stores the events of the world with the number of their update.
struct Witness {
    // The world gets the address of this object for its handlers, so a witness has to stay in its
    // place while events are sent.
    explicit Witness(Town& town) : town(town) {
        town.world.AddEventHandler<&Witness::OnAttack>(EventType::Attack, this);
        town.world.AddEventHandler<&Witness::OnMonsterDown>(EventType::MonsterDown, this);
        town.world.AddEventHandler<&Witness::OnHumanDown>(EventType::HumanDown, this);
    }
    // The number rises before the world moves, so events of the first update are heard as number
    // 1. Updates that are run directly on the town are not counted.
    void Run(int updates) {
        for (int i = 0; i < updates; i++) {
            update++;
            town.Run(1);
        }
    }
    // The order of the questions matters: a person who is also an ally is still called "he", and
    // only an ally who is not human is called "ally".
    std::string Name(const Entity* e) const {
        return e->hasHuman() ? "he" : e->hasAlly() ? "ally" : "it";
    }
    // Everything goes into one text with a line for each event. A test compares the whole text, so
    // an event too many, a missing one or a wrong order all fail.
    void Say(std::string what) { heard += fmt::format("{} {}\n", update, what); }
    void OnAttack(const List<AttackResult<Entity>>& blows) {
        for (const auto& blow : blows)
            Say(Name(blow.Attacker) + (blow.Miss() ? " misses" : " hits"));
    }
    void OnMonsterDown(Entity* e, Entity*) { Say(Name(e) + " dies"); }
    void OnHumanDown(Entity* e, Entity*) { Say(Name(e) + " falls"); }

    Town& town;
    int update = 0;
    std::string heard;
};

}  // namespace

TEST_CASE("the parts of a blow") {
    using namespace BattleHelper;
    // Magic defense is subtracted, 40 - 15 = 25, but at least 1 is left: 15 - 40 would be -25 and
    // becomes 1. Healing has the same lower limit.
    CHECK(CalcMagicDamage(40, 15) == 25);
    CHECK(CalcMagicDamage(15, 40) == 1);
    CHECK(CalcHeal(30) == 30);
    CHECK(CalcHeal(-3) == 1);
    CHECK(CalcHit(20) == 170);
    CHECK(CalcEvasion(24, 9) == 5);
    CHECK(CalcHitRate(-80, 100, 50) == 40);
    CHECK(AttackTypeToParamId(AttackType::Magic) == Param::Intelligence);
    CHECK(AttackTypeToParamId(AttackType::Physics) == Param::Attack);
}

TEST_CASE("a duel, update by update") {
    using Monster = MonsterComponent;
    // The health and attack of both sides, the special conditions, and the exact text that the
    // witness must have at the end.
    struct Case {
        const char* what;
        Stats he, it;
        bool hasGuts;
        int flag;
        std::string heard;
    };
    // The attacker starts, arrives, and stands in the first three updates. Then both wait for 31
    // updates, and the hit happens in the eleventh update of the swing. The effects of the blow are
    // heard before the event of the blow itself, because its other handlers still have to run.
    const Case cases[] = {
        {"two blows of 80 to 120 kill 150",
         {1000, 100},
         {150, 1},
         false,
         0,
         "45 he hits\n45 it hits\n97 it dies\n97 he hits\n"},
        {"who has less than one blow falls",
         {50, 1},
         {1000, 100},
         false,
         0,
         "45 he hits\n45 he falls\n45 it hits\n"},
        {"who has guts stands up again",
         {50, 1},
         {1000, 100},
         true,
         0,
         "45 he hits\n45 it hits\n97 he hits\n97 it hits\n"},
        {"a boss flies away as it dies",
         {1000, 100},
         {50, 1},
         false,
         Monster::FLAG_BOSS,
         "45 it dies\n45 he hits\n"},
    };
    // The first blow falls in update 3 + 31 + 11 = 45 and the second in 45 + 52 = 97. In the first
    // case a blow takes 80 to 120 from 150, so 30 to 70 are left, and the second blow is enough in
    // any case.
    for (const Case& c : cases) {
        CAPTURE(c.what);
        // Each case gets its own town with the same seed, so no case depends on the ones before
        // it.
        Town town(".....\n.....\n.....", 3);  // with this seed nobody misses
        Entity& he = town.Settle({1, 1});
        Entity& it = Wild(town, {2, 1}, c.it, c.flag);
        // This has to come before the skill is set below, because Arm empties all slots.
        Arm(he, c.he);
        he.AddAlly();
        if (c.hasGuts) {
            SkillData* guts = Data::skillData.First(
                [](const SkillData& s) { return s.type == SkillData::TYPE_GUTS; });
            REQUIRE(guts);
            // Each blow takes at least 80 and he has at most 50, so the skill must work in update
            // 45 and again in update 97 for the expected text to come out.
            guts->flag |= SkillData::FLAG_FORCE_INVOCATION;
            he.skill().SetSkillAt(0, guts->id, he, true, false);
        }
        Witness witness(town);
        REQUIRE(AISystem::StartBattle(he, it));
        // A hundred updates contain both exchanges of blows, while a third would come only in
        // update 149.
        witness.Run(100);
        CHECK(witness.heard == c.heard);
    }
}

TEST_CASE("a skill heals up to its value or the missing health, and costs once") {
    Town town(".....\n.....\n.....");
    Entity &healer = town.Settle({1, 1}), &hurt = town.Settle({2, 1});
    Arm(healer, {1000, 1});
    Arm(hurt, {1000, 1});
    Parameter &mind = healer.parameter()[Param::MP], &health = hurt.parameter()[Param::HP];
    // Arm does not touch MP, so the healer gets a maximum here that has room for the largest
    // amount used below.
    mind.SetMaxValue(5000);
    int tried = 0;
    for (const SkillData& skill : Data::skillData) {
        if (skill.category != SkillData::CATEGORY_CURE) continue;
        CAPTURE(skill.name);
        bool wakes = skill.type == SkillData::TYPE_RESURRECTION;
        // With 1000 wounds no health is left, which only a resurrection can treat, and a
        // resurrection is tried on nobody else. The other three values leave the patient alive,
        // with much, some or almost no health missing.
        for (int wounds : {1000, 999, 400, 1}) {
            if (wakes != (wounds == 1000)) continue;
            int cost = skill.CalcUseMP(&healer);
            // Sets the strength of the healer and the health of the patient anew, so the calls do
            // not influence each other. Returns the health that was gained and the MP that were
            // spent.
            auto use = [&](int strength, int countNow) {
                mind.Store(strength);
                health.Store(1000 - wounds);
                SkillSystem::UseSkill(healer, &hurt, skill, countNow, 0);
                return std::pair(health.value() - (1000 - wounds), strength - mind.value());
            };
            // A point of the value heals ten points of health, up to what is missing. A value of
            // 30 would heal 300 of 400 wounds, but only 1 if 1 is missing.
            int gain = std::min(skill.value * 10, wounds);
            // Exactly the cost is enough. With a count above zero the healing is the same but
            // free, so a skill with several targets is paid for once. One point too little has no
            // effect and costs nothing, which can only be tried if there is a cost.
            CHECK(use(5000, 0) == std::pair(gain, cost));
            CHECK(use(cost, 0) == std::pair(gain, cost));
            CHECK(use(cost, 1) == std::pair(gain, 0));
            if (cost > 0) CHECK(use(cost - 1, 0) == std::pair(0, 0));
            tried++;
        }
    }
    // Keeps the test from passing without having tried much. A single skill adds three tries at
    // most, so at least two skills must have been used.
    CHECK(tried > 3);
}

TEST_CASE("a monster of the realm does not die") {
    Town town(".....\n.....\n.....", 3);
    Location at{Town::kCorner.x + 1, Town::kCorner.y + 1};
    Entity& ally = *town.world.CreateAllyMonster({.id = 0, .at = at, .maxLevel = 10});
    Entity& it = Wild(town, {2, 1}, {1000, 100});
    Arm(ally, {50, 1});
    Witness witness(town);
    REQUIRE(AISystem::StartBattle(ally, it));
    witness.Run(60);
    // The blow in update 45 takes more than the 50 points of the ally, yet no death is heard. Both
    // sides have to leave the battle, also the one that won.
    CHECK(witness.heard == "45 ally hits\n45 it hits\n");
    CHECK(IsAlive(&ally));
    CHECK(ally.ai().state != MonsterComponent::STATE_BATTLE);
    CHECK(it.ai().state != MonsterComponent::STATE_BATTLE);
}

TEST_CASE("a monster attacks those who fight, not those who walk away") {
    Town town(".....\n.....\n.....", 3);
    Entity &he = town.Settle({1, 1}), &she = town.Settle({3, 1});
    // With this much health and an attack of 1, nobody drops out of the fight before the test is
    // over.
    Entity& it = Wild(town, {2, 1}, {100'000, 1});
    for (Entity* e : {&he, &she}) {
        Arm(*e, {1000, 1});
        REQUIRE(AISystem::StartBattle(*e, it));
    }
    town.Run(60);
    // The front of the queue is the one whom the monster fights now. Either of the two may have
    // got there first, so the check below allows for both.
    Entity* first = it.battle().opponentQueue.front();
    first->human().FlagOn(HumanComponent::FLAG_SURVEY);  // busy, so he does not help
    AISystem::ChangeState(*first, HumanComponent::STATE_WANDER, 0);
    town.Run(2);
    CHECK(it.battle().opponentQueue.front() == (first == &he ? &she : &he));
}

TEST_CASE("a neighbour carries home somebody who was beaten by a monster") {
    // Doctest runs the whole test once for each subcase, first without soup and then with 30.
    int soup = 0;
    SUBCASE("") {}
    SUBCASE("who has had soup on the way") { soup = 30; }
    Village village(16, 3);
    Entity& he = *village.residents().begin();
    Entity& it = *village.world.CreateEnemyMonster({.id = 0, .at = At(he), .maxLevel = 1000},
                                                   nullptr, {0, 0});
    Arm(it, {1000, 1000});
    // With one point left against an attack of 1000, the first hit decides the fight.
    Param::SetValue(&he, Param::HP, 1);
    REQUIRE(AISystem::StartBattle(he, it));
    // Lives step by step until the condition holds or the steps are used up, and returns whether
    // it holds. The condition is asked once more at the end, so it must bear being called twice in
    // a row.
    auto liveUntil = [&](int most, auto happens) {
        while (most-- > 0 && !happens()) village.Live(1);
        return happens();
    };
    CHECK(liveUntil(300, [&] { return he.ai().state == HumanComponent::STATE_DOWN; }));
    // The monster has done its part. If it stayed, it could beat the neighbours too.
    it.Destroy();
    int rescuers = 0;  // at the same time
    // Counts the rescuers in each step and keeps the highest number, so that a second one who sets
    // off and turns back is noticed too. The wait ends when the beaten one has a parent, which is
    // the person who carries him.
    CHECK(liveUntil(1000, [&] {
        int now = 0;
        for (const Entity& e : village.residents())
            now += e.ai().state == HumanComponent::STATE_RESCUE;
        rescuers = std::max(rescuers, now);
        return IsAlive(he.position().parent);
    }));
    CHECK(rescuers == 1);
    Param::SetValue(&he, Param::HP, soup);
    CHECK(liveUntil(2000, [&] { return !he.position().parent; }));
    // He comes home with at least one point: 0 becomes 1, while the 30 from the soup are kept and
    // not reset.
    CHECK(Param::GetValue(&he, Param::HP) == std::max(soup, 1));
}

TEST_CASE("the farm keeps forty monsters and returns them unchanged") {
    FirstTown realm;
    Entity& hall = *realm.town().town().townhall;
    auto& monsters = realm.world.system<MonsterSystem>();
    AppData::SetStartFlag(AppData::MonsterFarm, true);
    auto call = [&]() -> Entity& {
        return *realm.world.CreateAllyMonster(
            {.id = 0, .at = At(hall), .level = 3, .maxLevel = 30});
    };
    Entity& first = call();
    // The experience, the skill, the health of 7 and the level of 3 are the marks by which this
    // monster is recognised after its time in the farm.
    first.monster().exp = 5;
    const List<int> skills{3};
    first.RemoveSkill().AddSkill(1, &skills, nullptr);
    Param::SetValue(&first, Param::HP, 7);
    realm.world.Send(EventType::MonsterDown, &first, nullptr);
    CHECK_FALSE(IsAlive(&first));
    // Starts at 1 because the first monster is already in the farm.
    for (int i = 1; i < MonsterSystem::farmCapacity; i++)
        realm.world.Send(EventType::MonsterDown, &call(), nullptr);
    CHECK(monsters.isMonsterFarmFull());
    Entity& last = call();
    realm.world.Send(EventType::MonsterDown, &last, nullptr);  // it becomes wild again
    CHECK_FALSE(IsAlive(&last));
    CHECK(monsters.monstersNumInFarm() == MonsterSystem::farmCapacity);

    realm.Load(realm.Save());
    // After the load the world is asked for the system again each time. The list keeps the order
    // of arrival, so the first monster is at position 0.
    Entities standIns = realm.world.system<MonsterSystem>().GetMonstersInFarm();
    REQUIRE(standIns.size() == MonsterSystem::farmCapacity);
    Entity* back = realm.world.system<MonsterSystem>().RestoreMonsterEntity(*standIns[0], nullptr);
    // Restoring does not free the place in the farm; that takes this second call, which also
    // destroys the copy. The copy is read by the restoring, so the order cannot be swapped.
    realm.world.system<MonsterSystem>().RemoveMonsterFromFarm(*standIns[0]);
    CHECK(realm.world.system<MonsterSystem>().monstersNumInFarm() ==
          MonsterSystem::farmCapacity - 1);
    CHECK(back->monster().exp == 5);
    CHECK(back->skill().dataIds == skills);
    CHECK(back->monster().level == 3);
    CHECK(Param::GetValue(back, Param::HP) == 7);
    CHECK_FALSE(IsAlive(standIns[0]));

    standIns[1]->monster().exp = 9;  // the experience of a copy is kept on request
    realm.world.system<MonsterSystem>().UpdateMonsterFromFarm(*standIns[1]);
    // This copy is changed but not handed back to the farm, so its 9 points are gone after the
    // load.
    standIns[2]->monster().exp = 9;
    realm.Load(realm.Save());
    standIns = realm.world.system<MonsterSystem>().GetMonstersInFarm();
    // One monster has left the farm, so everybody moved up: the former positions 1 and 2 are now 0
    // and 1.
    CHECK(standIns[0]->monster().exp == 9);
    CHECK(standIns[1]->monster().exp == 0);
}

TEST_CASE("the score of a day is damage dealt minus damage taken, and never below zero") {
    FirstTown realm;
    auto& scores = realm.world.system<BattleScoreSystem>();
    AppData::SetStartFlag(AppData::DailyRankingStart, true);
    // The score does not belong to a realm, so it has to be cleared before it is counted.
    BattleScoreSystem::ResetBattleScore();
    scores.UpdateBattleScore(95, 40, true);
    scores.UpdateBattleScore(9, 40, true);
    // The result fits one point for each full ten of damage, with no more damage counted than the
    // second number: 95 against 40 gives 4, and 9 gives nothing.
    CHECK(BattleScoreSystem::GetBattleScore() == 4);
    scores.UpdateBattleScore(500, 500, false);
    CHECK(BattleScoreSystem::GetBattleScore() == 0);
    // The log has the latest day in front. Its end is day 2 after 31 days, so 30 entries are kept
    // and day 1 was dropped. The second entry for day 31 is lower and does not replace the first.
    for (int day = 1; day <= 31; day++) scores.AddBattleScoreLog(day, day);
    scores.AddBattleScoreLog(31, 5);
    REQUIRE(scores.GetBattleScoreLog().size() == BattleScoreSystem::MAX_SCORE_LOG_NUM);
    CHECK(scores.GetBattleScoreLog()[0].point == 31);
    CHECK(scores.GetBattleScoreLog().back().entryDayNumber == 2);
}

TEST_CASE("a blow on a cell hits people who stand or camp there, but nobody in a cave") {
    Town town(".....\n.....\n.....", 3);
    Entity& he = town.Settle({1, 1}).AddAlly();
    Entity& it = Wild(town, {3, 1}, {1000, 1});
    Arm(he, {1000, 1});
    town.Run(1);
    Witness witness(town);
    // The text is cleared first, so the answer is only about the blows of this call. Hits and
    // misses both count, since either shows that he was a target.
    auto isStruck = [&] {
        witness.heard.clear();
        for (int i = 0; i < 20; i++)
            BattleHelper::DamageEntitiesOnCell(At(he).x, At(he).y, it, nullptr);
        return !witness.heard.empty();
    };
    CHECK(isStruck());
    he.AddInvisible();
    CHECK_FALSE(isStruck());
    // He stays invisible here. The flag alone makes him a target again.
    he.human().FlagOn(HumanComponent::FLAG_TENT);
    CHECK(isStruck());
}

TEST_CASE("the start of a shot: a length with an angle, and a direction in the world") {
    using Shots = ProjectilePhysicsSystem;
    constexpr morvo::Vector3 kFrom{10, 0, 10}, kTo{40, 0, 50};  // 50 away
    // The way is 30 in x and 40 in z, so 50 in 2 units of time gives 25 along the ground. To be
    // back at the same height after that time, the shot needs G upwards. Both together have the
    // length hypot(25, G).
    float speed = Shots::CalcVectorFromTime(kFrom, kTo, 2);
    float angle = Shots::CalcAngleFromTime(kFrom, kTo, 2);
    CHECK(speed == doctest::Approx(std::hypot(25, Shots::G)));
    CHECK(angle > 0);
    // The 25 along the ground are split by direction again: 25 * 30 / 50 = 15 for x and 25 * 40 /
    // 50 = 20 for z.
    morvo::Vector3 way = Shots::ConvertVectorToVector3(speed, angle, kFrom, kTo);
    CHECK(way.x == doctest::Approx(15));
    CHECK(way.y == doctest::Approx(Shots::G));
    CHECK(way.z == doctest::Approx(20));

    Town town("...");
    // The target is straight above the start, so the distance along the ground is zero. A division
    // by it would give a value that is not finite.
    Entity& shot = Shots::Shoot(town.Settle({1, 0}), kFrom, kFrom + morvo::Vector3::up, 5, nullptr);
    CHECK(shot.speed().vx == 0);
    CHECK(std::isfinite(shot.speed().vy));
}

TEST_CASE("a boost ends after so many blows") {
    Town town(".....\n.....\n.....", 3);
    Entity& he = town.Settle({1, 1}).AddAlly();
    Entity& it = Wild(town, {3, 1}, {100'000, 1});
    Arm(he, {1000, 1});
    const SkillData& boost = *Data::skillData.First(
        [](const SkillData& skill) { return skill.type == SkillData::TYPE_CRITICAL_UP; });
    // The boost is entered as already active, with two blows left. It must still be there after
    // the first blow and be gone after the second.
    he.skill().invokingSkills = {{boost.id, 2}};
    for (bool lasts : {true, false}) {
        BattleHelper::Attack(he, &it, nullptr);
        CHECK(he.skill().IsInvoking(boost) == lasts);
    }
}
