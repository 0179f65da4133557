// Records and rewards after fights.
#include <doctest/doctest.h>

#include <map>
#include <set>

#include "game/combat/battle_helper.h"
#include "game/combat/define.h"
#include "game/common/records.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/debug/fight_rows.h"
#include "game/economy/holdings.h"
#include "game/ecs/components.h"
#include "game/ecs/event_type.h"
#include "game/fixture/village.h"

using namespace game;

namespace {

// Counts victories from the event stream, independently of the stored records, so the two tallies
// can be compared. The world is handed this object's address, so it must stay in place while
// events arrive.
struct Witness {
    explicit Witness(World& world) {
        world.AddEventHandler<&Witness::OnMonsterDown>(EventType::MonsterDown, this);
    }
    void OnMonsterDown(Entity* e, Entity* by) {
        if (by && by != e) beaten[e->monster().dataId]++;  // others have left
    }
    std::map<int, int> beaten;  // index: kind
};

}  // namespace

TEST_CASE(
    "each victory counts once; the first over a kind gives diamonds, the thirtieth a treasure") {
    Village village(40);
    World& world = village.world;
    Witness witness(world);
    int diamonds = AppData::GetCoin();
    // Keyed by entity id, because the same aura monster is met in many samples and must count
    // once.
    std::set<int64_t> wonders;
    for (int raid = 0; raid < 25; raid++) {
        SendRaid(world, 8);
        for (int i = 0; i < 60; i++) {
            // Short steps between samples matter: a monster that comes and goes within one step
            // would never be seen.
            village.Live(10);
            for (const Entity& e : world.GetSubSet(ComponentType::Monster))
                if (e.monster().isAura()) wonders.insert(e.id());
        }
    }
    int kinds = 0, wondersDue = 0;
    for (const MonsterData& monster : Data::monsterData) {
        CAPTURE(monster.name);
        CHECK(monster.defeatCount() == witness.beaten[monster.id]);
        kinds += monster.defeatCount() > 0;
        // Divide per kind before summing: with an interval of 30, two kinds at 29 defeats owe 0,
        // while one kind at 65 owes 2.
        wondersDue += monster.defeatCount() / Define::AURA_ENEMY_APPEAR_DEFEAT_COUNT_INTERVAL;
    }
    CHECK(AppData::GetCoin() == diamonds + kinds * Define::FIRST_DEFEAT_BONUS);
    // Without this, the next check could pass as 0 == 0.
    CHECK(wondersDue > 0);
    CHECK(wonders.size() == size_t(wondersDue));
}

TEST_CASE("the diamonds for a first victory are given, even if the player leaves at once") {
    Realm realm;
    (*Data::monsterData.begin()).AddDefeatCount(1);
    // Read after the defeat is counted but before saving, so the bonus must still be unpaid here
    // and arrive exactly once after loading.
    int diamonds = AppData::GetCoin();
    RecordStore::WriteRecord(AppData::RS_SYSTEM, AppData::RSSYS_SAVE1, AppData::PackGame());
    AppData::LoadGame();
    realm.world.Init();
    realm.Run(40);
    CHECK(AppData::GetCoin() == diamonds + Define::FIRST_DEFEAT_BONUS);
}

TEST_CASE("armour reduces damage, and nobody attacks his own side") {
    Village village(2);
    Entities people = village.residents().ToList();
    Location wild = WildCells(village.world).front();
    Entity &he = *people[0], &she = *people[1], &it = CallMonster(village.world, wild),
           &other = CallMonster(village.world, wild);
    it.parameter()[Param::Attack].Store(100);
    // Totals 200 blows, so that differences between single blows weigh little.
    auto harm = [&](int armour) {
        he.parameter()[Param::Defense].Store(armour);
        int sum = 0;
        for (int blow = 0; blow < 200; blow++) sum += BattleHelper::Attack(it, &he, nullptr).Damage;
        return sum;
    };
    // Armour must cut damage below a quarter: if harm(0) is 4000, harm(200) may be at most 999.
    CHECK(harm(200) * 4 < harm(0));

    // Opposing sides are tried in both directions, then one pair within each side.
    CHECK(BattleHelper::CanDamage(he, it, nullptr));
    CHECK(BattleHelper::CanDamage(it, he, nullptr));
    CHECK_FALSE(BattleHelper::CanDamage(he, she, nullptr));
    CHECK_FALSE(BattleHelper::CanDamage(it, other, nullptr));
}
