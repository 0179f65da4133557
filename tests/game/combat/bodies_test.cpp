// Skills and equipment of characters, their experience, and how they fly when they are thrown.
#include <doctest/doctest.h>

#include "game/ai/character_factories.h"
#include "game/ai/route.h"
#include "game/combat/exp_system.h"
#include "game/combat/lazy_entity_creation_system.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/human_states.h"
#include "game/fixture/town.h"

using namespace game;

namespace {

// Returns a reference into the shared skill table, so stock changed through it changes the entry
// itself. The first match wins, and a missing type throws, which ends the test at once.
SkillData& SkillOf(int type) {
    for (SkillData& skill : Data::skillData)
        if (skill.type == type) return skill;
    throw std::logic_error("no skill of that type");
}

}  // namespace

TEST_CASE("skills in their slots: what is refused, and where the book goes") {
    Town town("...\n...");
    Entity& e = town.Settle({1, 1});
    SkillComponent& slots = e.skill();
    // The steps below need slots 0 and 1, both empty, so older skills go first and the loop
    // extends the slots until there are two.
    slots.RemoveAllSkills(e, true);
    while (slots.maxSlotNum < 2) slots.ExtendSlot(1, 9);
    SkillData &craft = SkillOf(SkillData::TYPE_CRAFT), &build = SkillOf(SkillData::TYPE_BUILD);
    craft.AddStock(5), build.AddStock(5);
    // The stocks are read back after books were added, and every later check counts from these
    // numbers: one book less while the skill sits in a slot, the same number again after its
    // removal.
    int craftBooks = craft.stock(), buildBooks = build.stock();

    CHECK(slots.SetSkillAt(0, craft.id, e, false, true).Can);
    CHECK(slots.HasSkillTypeOf(SkillData::TYPE_CRAFT));
    CHECK(craft.stock() == craftBooks - 1);
    struct Case {
        int slot, skill;
        bool force;
        ReasonOfCannotSetSkill reason;
    };
    using enum ReasonOfCannotSetSkill;
    // maxSlotNum is one past the last slot and -1 lies before the first, and even force does not
    // help there. The craft skill already sits in slot 0, so it is a duplicate in slot 1 and also
    // in its own slot.
    const Case refused[] = {{slots.maxSlotNum, build.id, true, OutOfSlotRange},
                            {-1, build.id, true, OutOfSlotRange},
                            {0, craft.id, false, SkillDataIdDuplicated},
                            {1, craft.id, false, SkillDataIdDuplicated}};
    for (const Case& c : refused) {
        CHECK(slots.SetSkillAt(c.slot, c.skill, e, c.force, true).Reason == c.reason);
        // A refused call must not take a book, so both stocks are compared after each case.
        CHECK(craft.stock() == craftBooks - 1);
        CHECK(build.stock() == buildBooks);
    }

    // A skill that is in use cannot be removed.
    slots.SetSkillAt(1, build.id, e, false, true);
    e.ai().state = HumanComponent::STATE_CRAFTING;
    CHECK(slots.RemoveSkillAt(0, e, false).Reason == UsingForWork);
    // Crafting keeps only the craft skill in its slot. The build skill next to it is not in use,
    // so it goes and its book returns to the stock.
    slots.RemoveAllSkills(e, false);
    CHECK(slots.HasSkillTypeOf(SkillData::TYPE_CRAFT));
    CHECK_FALSE(slots.HasSkillTypeOf(SkillData::TYPE_BUILD));
    CHECK(build.stock() == buildBooks);
    e.ai().state = HumanComponent::STATE_WANDER;
    slots.RemoveAllSkills(e, false);
    CHECK(craft.stock() == craftBooks);
    CHECK(slots.types == 0);

    for (bool patrols : {true, false}) {  // those who guard the land around the town
        // The second pass puts -1 into the slot that the first one filled. The flag has to follow
        // the slot in both directions, so the order of the passes matters.
        slots.SetSkillAt(0, patrols ? SkillOf(SkillData::TYPE_RAID).id : -1, e, true, true);
        CHECK(e.human().Check(HumanComponent::FLAG_RAID) == patrols);
    }
}

TEST_CASE("equipment moves from the player's stock to a person and back") {
    Town town("...\n...");
    EquipComponent& worn = town.Settle({1, 1}).equip();
    // An empty slot holds the special empty weapon, which is what the checks compare with.
    worn.SetEquipEmpty(EquipComponent::SLOT_WEAPON);
    CHECK(worn.weapon() == DataCache::emptyWeapon());
    EquipData* sword = nullptr;
    for (EquipData& equip : Data::equipData)
        if (!sword && equip.type == EquipData::TYPE_SWORD) sword = &equip;
    REQUIRE(sword);
    sword->AddStock(1);
    int swords = sword->stock();
    // Both calls must change nothing: SLOT_END is one past the last slot, and -1 is the id of no
    // equipment.
    worn.SetEquipData(EquipComponent::SLOT_END, sword->id, true);
    worn.SetEquipData(EquipComponent::SLOT_WEAPON, -1, true);
    CHECK(worn.weapon() == DataCache::emptyWeapon());
    CHECK(sword->stock() == swords);
    worn.SetEquipData(EquipComponent::SLOT_WEAPON, sword->id, true);
    CHECK(worn.SlotOf(*sword) == EquipComponent::SLOT_WEAPON);
    CHECK(sword->stock() == swords - 1);
    worn.SetEquipEmpty(EquipComponent::SLOT_WEAPON);
    CHECK(sword->stock() == swords);
    CHECK(worn.SlotOf(*sword) == -1);
}

TEST_CASE("experience is added five points per update and raises levels") {
    Town town("...\n...");
    Entity& e = town.Settle({1, 1});
    e.skill().RemoveAllSkills(e, true);
    Parameter& strength = e.parameter()[Param::Attack];
    // Of the 13 waiting points, 5 arrive in each of the first two updates and 3 in the last. The
    // sum of 13 passes the limit of 12, so level 2 begins with 1 point and an empty buffer.
    strength.SetLevel(1), strength.SetExp(0), strength.SetMaxExp(12);
    strength.ChargeExpBuf(13);
    town.world.Send(EventType::GetExp, &e, int(Param::Attack));
    for (int exp : {5, 10}) {
        town.Run(1);
        CHECK(strength.exp() == exp);
    }
    town.Run(1);
    CHECK(strength.level() == 2);
    CHECK(strength.exp() == 1);
    CHECK(strength.expBuf() == 0);

    const SkillData& gift = SkillOf(SkillData::TYPE_EXP_UP);
    e.skill().SetSkillAt(0, gift.id, e, true, false);
    // The value of the skill is a percentage. On 100 points it adds exactly its value, while on a
    // single point the fraction is lost.
    CHECK(ExpSystem::CalcGainExp(e, 100) == 100 + gift.value);
    CHECK(ExpSystem::CalcGainExp(e, 1) == 1);

    JobData& trade = e.human().job();  // stores the best values of its people
    // The job already knows level 2 from the rise above, so a report of level 1 is refused and
    // does not lower the record.
    CHECK_FALSE(trade.UpdateParamHighestLevel(Param::Attack, 1));
    CHECK(trade.GetParamHighestLevel(Param::Attack) == 2);
}

TEST_CASE("somebody who is thrown flies in an arc and lands in the right place") {
    Town town("............\n............");
    Entity& thing = town.world.CreateMaterial(Town::kCorner, (*Data::materialData.begin()).id, 1);
    Vector3 start = Spot(Town::kCorner), end{start.x + 200, 0, start.z};
    // A distance of 200 in 20 updates makes 10 per update, which is why x has moved by 110 after
    // eleven of them.
    CHECK(FireProjectile(thing, {.start = start, .end = end}) == 20);
    town.Run(11);  // the tenth update is the highest point
    CHECK(thing.position().y == doctest::Approx(100));
    CHECK(thing.position().x == doctest::Approx(start.x + 110));
    CHECK(thing.position().z == start.z);
    // After 11 + 9 = 20 updates the thing still counts as flying. The next update puts it exactly
    // on the end point, stops it and removes the projectile.
    town.Run(9);
    CHECK(thing.hasProjectile());
    town.Run(1);
    CHECK_FALSE(thing.hasProjectile());
    CHECK(thing.position().x == end.x);
    CHECK(thing.position().y == 0);
    CHECK(thing.speed().vx == 0);
}

TEST_CASE("a new person who is requested during an update exists at its end") {
    Town town("...\n...");
    Subset& monsters = town.world.GetSubSet(ComponentType::Monster);
    int before = monsters.count();
    auto& queue = town.world.system<LazyEntityCreationSystem>();
    int id = (*Data::monsterData.begin()).id;
    queue.EnqueueEnemyMonsterCreation({.id = id, .at = Town::kCorner}, {0, 0});
    queue.EnqueueAllyMonsterCreation({.id = id, .at = Town::kCorner});
    // A request is only stored. The number of monsters stays the same until the next update has
    // worked off the queue.
    CHECK(monsters.count() == before);
    town.Run(1);
    CHECK(monsters.count() == before + 2);
}
