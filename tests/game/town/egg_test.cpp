// Which monster hatches from an egg, and the effect of food.
#include "game/data/exp_data.h"
#include "game/data/item_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/cell_system.h"
#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/first_town.h"
#include "game/map/chip_replace_system.h"
#include "game/map/destruct_system.h"
#include "game/town/egg_gain.h"
#include "game/town/egg_system.h"

using namespace game;

namespace {

constexpr int kRam = 0, kWildRam = 1, kWoollyEgg = 0;  // the second one hatches at 150 to 1200

// The rank is set by hand because it limits the levels that the egg and its monster can reach.
Entity& LayEgg(Realm& realm, int rank) {
    Entity& egg = realm.world.CreateEgg(Location{0, 0}, kWoollyEgg, kRam, 1);
    egg.egg().rank = rank, egg.egg().level = 1;
    return egg;
}

}  // namespace

TEST_CASE("the chance of a monster rises within the range of its kind, and is low above it") {
    FirstTown realm;
    Entity& egg = LayEgg(realm, 1);
    const MonsterData& kind = Data::monsterData.Get(kWildRam);
    using enum BornPossibility;
    // The cases stand on both sides of each limit. The range is 1050 wide: 30 percent of it is
    // 315, which gives 465, and 85 percent is 892.5, which makes 1043 the first high value.
    const struct {
        int bold;
        BornPossibility odds;
        int rate;
    } cases[] = {{149, None, 0},     {150, Low, 5},    {464, Low, 5},    {465, Middle, 30},
                 {1042, Middle, 30}, {1043, High, 60}, {1200, High, 60}, {1201, Low, 5}};
    for (const auto& c : cases) {
        CAPTURE(c.bold);
        Param::SetValue(&egg, Param::Offensive, c.bold);
        CHECK(EggSystem::DecideBornPossibility(egg, kind) == c.odds);
        CHECK(EggSystem::GetBornRate(c.odds) == c.rate);
    }
    // Among the possible kinds the rarest is tried first, so it hatches most often.
    Param::SetValue(&egg, Param::Offensive, 1100);
    int wild = 0;
    // At 1100 the chance is 60 percent, so about 120 of 200 are expected. The check asks for far
    // fewer, as the draws are random.
    for (int i = 0; i < 200; i++) {
        int born = EggSystem::LotBornMonster(egg);
        CHECK(EggSystem::CanBeCandidate(egg, Data::monsterData.Get(born)));
        wild += born == kWildRam;
    }
    CHECK(wild > 60);
}

TEST_CASE("an egg gets all values of its food, but only a part in each step") {
    FirstTown realm;
    Entity& egg = LayEgg(realm, 9);
    // The time is long enough that the food cannot bring it down to zero.
    egg.egg().hatchTimeMillis = 1'000'000;
    ItemData dish;
    dish.eggBonusExp = 100, dish.eggBonusTime = 30, dish.eggBonusValue = 3;
    dish.eggBonusType = ItemData::EGG_BONUS_TYPE_ALL;
    EggGain gain;
    // Four dishes give 400 experience, 120 seconds and 12 for each value.
    gain.Add(dish, 4);
    // An eighth of 400 is 50, which leaves 350. Then 350 / 8 gives 43 and 307 / 8 gives 38, both
    // rounded down.
    for (int left : {350, 307, 269}) {  // an eighth, at most 50
        gain.Flow(egg);
        CHECK(gain.amounts[EggGain::EXP] == left);
    }
    while (!gain.IsEmpty()) gain.Flow(egg);
    // The egg only stores the experience since its last level, so the cost of the levels already
    // passed is added to get the total.
    int64_t exp = egg.egg().exp;
    for (int level = 1; level < egg.egg().level; level++) exp += Data::expData.Get(level).exp;
    CHECK(exp == 400);
    CHECK(egg.egg().hatchTimeMillis == 1'000'000 - 120 * 1000);
    for (int id : {Param::Offensive, Param::Defensive, Param::Average, Param::Special})
        CHECK(Param::GetValue(&egg, id) == 12);

    // For rank 9 the highest level is 90, and the experience beyond it is not kept.
    egg.egg().AddExp(INT_MAX);  // up to the highest level
    CHECK(egg.egg().level == 90);
    CHECK(egg.egg().exp == 0);
}

TEST_CASE("an egg hatches normally after saving and loading") {
    FirstTown realm;
    Entity& box = realm.Build("タマゴの巣箱");
    Entity& egg = LayEgg(realm, 2);
    REQUIRE(WarehouseSystem::PushGatherableToWarehouse(box, egg));
    REQUIRE(EggSystem::SetEgg(realm.Build("モンスター小屋"), egg));
    Param::SetValue(&egg, Param::Special, 77);
    egg.egg().exp = 9;
    // This is a copy, because loading replaces the egg and the old reference must not be used
    // afterwards.
    EggComponent before = egg.egg();
    CHECK(before.isGrowing());
    CHECK(before.monsterDataId != -1);

    realm.Load(realm.Save());
    Entity& after = *realm.world.GetSubSet(ComponentType::Egg).entity();
    CHECK(after.egg().hatchTimeMillis == before.hatchTimeMillis);
    CHECK(after.egg().monsterDataId == before.monsterDataId);
    CHECK(Param::GetValue(&after, Param::Special) == 77);
    // The hut is read before hatching, since the egg is destroyed by it.
    Entity& hut = *after.cell().parent;
    CHECK(EggSystem::Hatch(after, true));
    CHECK_FALSE(IsAlive(&after));
    Entity* monster = hut.facility().GetFirstStaff();
    REQUIRE(monster);
    CHECK(monster->monster().dataId == before.monsterDataId);
    // Rank 2 allows 20 levels, and the experience of the egg passes to the monster.
    CHECK(monster->monster().maxLevel == 20);
    CHECK(monster->monster().exp == 9);

    // It follows its hut to another place.
    auto& hand = realm.world.system<ChipReplaceSystem>();
    // The hut is moved to the first free spot more than four cells from the monster. The distance
    // is tested first, so nearer spots are not even tried.
    hand.SetSrcFacility(&hut);
    for (Location spot : realm.world.system<TownSystem>().EnumerateLocationsOfTownTerritory())
        if (Distance(spot, At(*monster)) > 4 && hand.PlaceChip(spot)) break;
    hand.SetSrcFacility(nullptr);
    REQUIRE(Distance(*monster, hut) > 4);
    realm.Run(400);
    CHECK(Distance(*monster, hut) <= 1);

    // There it recovers.
    Param::SetValue(monster, Param::HP, Param::GetMaxValue(monster, Param::HP) - 1);
    Param::SetValue(monster, Param::MP, 0);
    realm.Run(400);
    for (int id : {Param::HP, Param::MP}) CHECK(Param::GetRate(monster, id) == 100);
}

TEST_CASE("the egg stays when its hut is removed by the player, and is lost in an attack") {
    enum { kHut, kAllOfThePlot, kByRaiders };
    // The hut alone is removed, then the whole plot, and then the hut in an attack.
    for (int what : {kHut, kAllOfThePlot, kByRaiders}) {
        CAPTURE(what);
        bool byAttack = what == kByRaiders;
        FirstTown realm;
        Entity &hut = realm.Build("モンスター小屋"), &egg = LayEgg(realm, 3);
        Location at = At(hut);
        // The egg is put into the hut directly, without SetEgg, so it must first lose the mark of
        // a thing lying on the ground.
        egg.RemoveGatherable();
        egg.egg().hatchTimeMillis = 1'000'000;
        CellSystem::AddChild(&hut, &egg);
        DestructSystem::DestructChip(
            realm.world,
            {.xi = at.x, .yi = at.y, .building = what != kAllOfThePlot, .byAttack = byAttack});
        CHECK(IsAlive(&egg) != byAttack);
        // The egg no longer exists after an attack, so its place and state are only checked in the
        // other two cases.
        if (byAttack) continue;
        CHECK(At(egg) == at);
        CHECK(egg.hasGatherable());
        CHECK_FALSE(egg.egg().isGrowing());
    }
}
