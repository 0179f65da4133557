/*
 * Decides which equipment and skills suit somebody and puts them on. The automatic choices build
 * on the manual ones: ChooseEquipment takes the best of GetEnableEquipList and hands it to
 * ChangeEquipment, and ChooseSkills sets its picks through ChangeSkill. Candidates are compared by
 * GetEvaluation for that person and must be found and in stock.
 */
#include "game/economy/gear.h"

#include <algorithm>

#include "game/ai/ai_system.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/skill_data.h"
#include "game/economy/define.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/skill_component.h"

namespace game {
namespace {

// While people work they hold a tool instead of their weapon.
bool HoldsWeapon(const Entity& human) {
    // What is in the hand is known only by its image, so the equipment with that image is
    // searched. An image that belongs to no equipment counts as no weapon.
    int inHand = human.human().imgIds[HumanComponent::IMG_WEAPON];
    const EquipData* piece =
        Data::equipData.First([&](const EquipData& equip) { return equip.img == inHand; });
    return piece && piece->type != EquipData::TYPE_TOOL;
}

}  // namespace

Fit FitOf(Entity& human, const EquipData& piece) {
    // Tested before the job, so this answer wins even if the job could not use the piece either.
    if (piece.Check(EquipData::FLAG_FOR_WOMEN) && human.human().gender == JobData::Man)
        return Fit::ForWomen;
    switch (human.human().job().GetAffinity(&human, piece)) {
        case JobGroupData::EQUIPMENT_AFFINITY_IMPOSSIBLE:
            return Fit::Impossible;
        case JobGroupData::EQUIPMENT_AFFINITY_WEAK:
            return Fit::Badly;
        default:
            return Fit::Well;
    }
}

bool FitsSlot(const EquipData& piece, int slot) {
    switch (slot) {
        case EquipComponent::SLOT_WEAPON:
            return piece.category == EquipData::CATEGORY_WEAPON;
        case EquipComponent::SLOT_SHIELD:
            return piece.type == EquipData::TYPE_SHIELD;
        case EquipComponent::SLOT_HEAD:
            return piece.type == EquipData::TYPE_HEAD;
        case EquipComponent::SLOT_BODY:
            return piece.type == EquipData::TYPE_BODY;
        case EquipComponent::SLOT_ACCESSORY:
            return piece.category == EquipData::CATEGORY_ACCESSORY;
        default:
            return false;
    }
}

List<EquipData*> GetEnableEquipList(Entity& human, int slot) {
    const EquipData* worn = human.equip().GetEquipData(slot);
    List<EquipData*> pieces;
    // The comparison with Fit::Badly relies on the order of the enum: Well and Badly pass,
    // Impossible and ForWomen do not. Pieces that fit badly are thus offered as well.
    for (EquipData& piece : Data::equipData)
        if (piece.isFound() && &piece != worn && !piece.Check(EquipData::FLAG_EMPTY) &&
            piece.stock() > 0 && FitsSlot(piece, slot) && FitOf(human, piece) <= Fit::Badly)
            pieces.push_back(&piece);
    return pieces;
}

void ChangeEquipment(Entity& human, int slot, int equipId) {
    // Read before the new piece is set, so that the answer describes what was in the hand until
    // now.
    bool holdsWeapon = HoldsWeapon(human);
    human.equip().SetEquipData(slot, equipId, true);

    const EquipData& piece = Data::equipData.Get(equipId);
    if (piece.type == EquipData::TYPE_SHIELD) AISystem::ChangeShieldImage(human, &piece);
    // Somebody who holds a tool keeps it in the picture; the new weapon is set in the slot without
    // being shown here.
    if (piece.category == EquipData::CATEGORY_WEAPON && holdsWeapon)
        AISystem::ChangeWeaponImage(human, &piece);
}

bool ChooseEquipment(Entity& human) {
    bool changed = false;
    for (int slot : EQUIP_SLOTS) {
        auto value = [&](const EquipData* piece) { return piece->GetEvaluation(&human); };
        // The list is made anew for each slot, so it reflects the stock after the changes in
        // earlier slots.
        List<EquipData*> pieces = GetEnableEquipList(human, slot);
        auto best = std::ranges::max_element(pieces, {}, value);
        // Only a strictly better piece is put on. With equal values the worn piece stays, so
        // repeated calls do not swap back and forth.
        if (best == pieces.end() || value(*best) <= value(human.equip().GetEquipData(slot)))
            continue;
        ChangeEquipment(human, slot, (*best)->id);
        changed = true;
    }
    return changed;
}

bool ChooseSkills(Entity& human) {
    SkillComponent& skills = human.skill();
    // The skills are taken off and chosen again, so a change can only be told by comparing the
    // list from before with the one at the end.
    List<int> before = skills.dataIds;
    skills.RemoveAllSkills(human, false);
    // Slots are filled in order, and CanSetSkill sees what the earlier slots already got. What a
    // slot still holds after the removal is the value to beat; an empty slot accepts the first
    // skill that is allowed.
    for (int slot = 0; slot < skills.maxSlotNum; slot++) {
        const SkillData* now = skills.GetSkillAt(slot);
        const SkillData* best = now;
        for (const SkillData& skill : Data::skillData)
            if (skill.isFound() && skill.stock() > 0 &&
                skills.CanSetSkill(slot, skill.id, human).Can &&
                (!best || skill.GetEvaluation(&human) > best->GetEvaluation(&human)))
                best = &skill;
        if (best != now) ChangeSkill(human, slot, best->id);
    }
    return skills.dataIds != before;
}

ResultOfSetSkill ChangeSkill(Entity& e, int index, int skillId) {
    return e.skill().SetSkillAt(index, skillId, e, false, true);
}

// The value of one piece is rounded down before it is multiplied. With a bonus of 150, a piece
// worth 7 gives 7 * 150 / 100 = 10, so three give 30 and not 31. The bonus also covers
// mixBonusExp.
int CalcEquipExp(const EquipData& baseEquip, const EquipData& equip, int amount) {
    int each = equip.mixBonusExp +
               equip.GetEvaluation(nullptr) * baseEquip.expRate * Define::EQUIP_EXP_CORRECT / 10000;
    if (equip.attribute == baseEquip.attribute)
        each = each * Define::EQUIP_EXP_AFFINITY_BONUS / 100;
    return amount * each;
}

}  // namespace game
