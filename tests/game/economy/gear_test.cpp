/*
 * Checks which gear people may wear, what they choose for themselves and how much a weapon helps
 * them. The tests put single pieces into stock, let somebody change, and then compare the slots
 * with the stock. The stock belongs to the shared data records, so a piece that one person puts on
 * is no longer there for others, and the piece taken off becomes available.
 */
#include "game/economy/gear.h"

#include "base/deref.h"
#include "game/ai/character_factories.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/ecs/components.h"
#include "game/fixture/first_town.h"

namespace game {
namespace {

class Wardrobe : public FirstTown {
  public:
    // This adds no stock, and the first test relies on it: nothing is offered until a piece is
    // added.
    Wardrobe() {
        for (EquipData& piece : Data::equipData) piece.Find(false);
    }
    Entity& Settle(int job, int gender = JobData::Man) {
        return *world.CreateHuman({.job = job, .at = Location{80, 80}, .gender = gender});
    }
    // Gives the shared record and not a copy, so AddStock on it changes what everybody is offered.
    static EquipData& Piece(std::string_view name) {
        return Deref(Data::equipData.First([&](const EquipData& e) { return e.name == name; }));
    }
    static constexpr int kGuard = 13;
};

}  // namespace

TEST_CASE_FIXTURE(Wardrobe, "each slot accepts what fits, is in stock and suits the person") {
    Entity &man = Settle(kGuard), &woman = Settle(kGuard, JobData::Woman);
    auto offered = [](Entity& e, int slot) {
        std::string names;
        for (const EquipData* piece : GetEnableEquipList(e, slot)) names += piece->name + " ";
        return names;
    };
    constexpr int kBody = EquipComponent::SLOT_BODY, kHand = EquipComponent::SLOT_WEAPON;
    CHECK(offered(man, kHand).empty());  // nothing is in stock

    // The man's first weapon is remembered before he changes. It must be a real piece, because
    // only such a piece can be expected in the stock later.
    const EquipData& gloves = *man.equip().weapon();
    CHECK_FALSE(gloves.Check(EquipData::FLAG_EMPTY));
    EquipData& gown = Deref(Data::equipData.First([](const EquipData& e) {
        return e.Check(EquipData::FLAG_FOR_WOMEN) && FitsSlot(e, EquipComponent::SLOT_BODY);
    }));
    EquipData& knife = Piece("パン切りナイフ");
    for (EquipData* piece : {&gown, &knife}) piece->AddStock(1);
    // The gown is in stock and fits the slot, so only the person makes the difference.
    CHECK(offered(man, kBody).empty());
    CHECK(offered(woman, kBody) == gown.name + " ");
    CHECK(offered(man, kHand) == "パン切りナイフ ");
    CHECK(FitOf(man, gown) == Fit::ForWomen);

    // A change is an exchange: the knife goes from 1 to 0 in stock, the gloves from 0 to 1, and
    // now the gloves are offered instead.
    ChangeEquipment(man, kHand, knife.id);
    CHECK(man.equip().weapon() == &knife);
    CHECK(knife.stock() == 0);
    CHECK(gloves.stock() == 1);
    CHECK(offered(man, kHand) == gloves.name + " ");
}

TEST_CASE_FIXTURE(Wardrobe, "people who choose for themselves only change to something better") {
    Entity& guard = Settle(kGuard);
    Piece("長い剣").AddStock(1);
    Piece("パン切りナイフ").AddStock(1);
    CHECK(ChooseEquipment(guard));
    CHECK(guard.equip().weapon() == &Piece("長い剣"));
    CHECK(Piece("パン切りナイフ").stock() == 1);
    // A second choice from the same stock changes nothing, so people do not swap back and forth.
    CHECK_FALSE(ChooseEquipment(guard));

    for (SkillData& skill : Data::skillData) skill.Find(false), skill.AddStock(1);
    CHECK(ChooseSkills(guard));
    CHECK_FALSE(ChooseSkills(guard));
}

TEST_CASE_FIXTURE(Wardrobe, "people keep their tool in the hand while they work") {
    Entity& guard = Settle(kGuard);
    // A reference, so the checks below see each later change of the picture.
    int& inHand = guard.human().imgIds[HumanComponent::IMG_WEAPON];
    EquipData &sword = Piece("長い剣"), &axe = Piece("斧"), &spade = Piece("すき");
    ChangeEquipment(guard, EquipComponent::SLOT_WEAPON, sword.id);
    CHECK(inHand == sword.img);
    // Stands for a tool taken up for work. It differs from the picture of the worn sword, so
    // changing the weapon leaves it alone.
    inHand = spade.img;
    ChangeEquipment(guard, EquipComponent::SLOT_WEAPON, axe.id);
    CHECK(inHand == spade.img);
}

TEST_CASE_FIXTURE(Wardrobe,
                  "a weapon has half of its effect for the unskilled, until they learn its skill") {
    constexpr int kCarpenter = 3, kSwordMaster = 56;
    Entity& carpenter = Settle(kCarpenter);
    const EquipData& sword = Piece("長い剣");
    // Calculated anew at each call, so it notices the skill learnt later.
    auto help = [&] { return EquipData::GetParamValue(&carpenter, sword, Param::Attack, 0); };
    int all = sword.GetParamValue(Param::Attack, 0);
    // Half is rounded down, as in 7 / 2 = 3.
    CHECK(help() == all / 2);
    carpenter.skill().SetSkillAt(0, kSwordMaster, carpenter, true, false);
    CHECK(help() == all);

    // With the skill he can wear things that his job refuses.
    Deref(carpenter.human().job().GetJobGroup()).equipAffinity[EquipData::TYPE_SWORD] =
        JobGroupData::EQUIPMENT_AFFINITY_IMPOSSIBLE;
    ChangeEquipment(carpenter, EquipComponent::SLOT_WEAPON, sword.id);
    CHECK(carpenter.equip().weapon() == &sword);
    // The skill was the only reason why he could wear the sword, so losing it also takes the sword
    // out of his hand.
    carpenter.skill().RemoveSkillAt(0, carpenter, true);
    CHECK(carpenter.equip().weapon() != &sword);
}

}  // namespace game
