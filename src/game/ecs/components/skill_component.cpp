/*
 * Manages the skills in a character's slots: searching them, choosing one in a fight and
 * exchanging one for another. dataIds and invocationLevels are parallel lists by slot, and `types`
 * is a bit mask derived from dataIds that answers questions about types without table lookups.
 * After a change of dataIds or maxSlotNum, RenewTypes must therefore run, as it does in SetSkillAt
 * and ExtendSlot. Removal is SetSkillAt with the skill −1, so stock, equipment and events are
 * handled there for both directions.
 */
#include "game/ecs/components/skill_component.h"

#include "base/list_util.h"
#include "base/random.h"
#include "game/combat/define.h"
#include "game/combat/skill_system.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/ecs/components/ai_component.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/human_states.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/world.h"

namespace game {
namespace {

using enum ReasonOfCannotSetSkill;

// staffId is looked up as the id of the workplace entity. The caller must have checked that `e`
// has a human component.
bool WorksInMine(const Entity& e) {
    const Entity* place = e.world().GetEntity(e.human().staffId);
    return IsAlive(place) && place->hasMapChip() &&
           place->mapChip().GetData().category == MapChipData::CATEGORY_MINE;
}

// A skill that a person is using for the current work cannot be removed.
bool UsesForWork(const Entity& e, const SkillData& skill) {
    if (!IsAlive(&e) || !e.hasHuman() || !e.hasAI()) return false;
    const AIComponent& ai = e.ai();
    // Work that is only planned counts as well, so the skill cannot vanish between the decision
    // and the start.
    auto isAbout = [&](int state) {
        return ai.state == state || ai.priorityState == state || ai.nextState == state;
    };
    switch (skill.type) {
        case SkillData::TYPE_CRAFT:
            return ai.state == HumanComponent::STATE_CRAFTING;
        case SkillData::TYPE_MINING:
            // Being posted to a mine is enough, whatever the person is doing at the moment.
            return isAbout(HumanComponent::STATE_MINING) || WorksInMine(e);
        case SkillData::TYPE_TREASURE_ANALYSIS:
            return ai.state == HumanComponent::STATE_TREASURE_ANALYSING;
        case SkillData::TYPE_RESEARCH:
            return isAbout(HumanComponent::STATE_RESEARCHING);
        default:
            return false;
    }
}

bool MayLearn(const Entity& e, const SkillData& skill) {
    const HumanComponent* human = e.findHuman();
    const JobGroupData* group = human ? human->jobGroup() : nullptr;
    // A skill without the flag `kind` passes; one with it needs the matching right of the job
    // group. `group` must not be null here, which is why !group is tested first below.
    auto allows = [&](int kind, int right) { return !skill.Check(kind) || group->Check(right); };
    return !group ||
           (allows(SkillData::FLAG_ATTACK, JobGroupData::FLAG_CAN_EQUIP_ATTACK_SKILL) &&
            allows(SkillData::FLAG_ATTACK_MAGIC, JobGroupData::FLAG_CAN_EQUIP_ATTACK_MAGIC_SKILL) &&
            allows(SkillData::FLAG_RECOVERY_MAGIC,
                   JobGroupData::FLAG_CAN_EQUIP_RECOVERY_MAGIC_SKILL));
}

// Takes off equipment that the job cannot wear if the skill that allowed it is removed.
void TakeOffUnmastered(Entity& e, const SkillData& forgotten) {
    if (forgotten.type != SkillData::TYPE_EQUIP_MASTER || !e.hasEquip() || !e.hasHuman()) return;
    EquipComponent& worn = e.equip();
    for (int slot = 0; slot < EquipComponent::SLOT_END; slot++) {
        const EquipData* equip = worn.GetEquipData(slot);
        if (!equip || equip->type != forgotten.value) continue;
        // SetSkillAt has already taken the skill out of its slot, so the affinity is judged
        // without it.
        if (e.human().job().GetAffinity(&e, *equip) == JobGroupData::EQUIPMENT_AFFINITY_IMPOSSIBLE)
            worn.SetEquipEmpty(slot);
        return;
    }
}

}  // namespace

int SkillComponent::usingSlotNum() const {
    return int(std::ranges::count_if(dataIds, [](int id) { return id != -1; }));
}
SkillData* SkillComponent::GetSkillAt(int index) const {
    return index >= 0 && index < maxSlotNum ? Data::skillData.Find(dataIds[index]) : nullptr;
}
int SkillComponent::GetInvocationLevelAt(int index) const {
    if (index < 0 || index >= maxSlotNum) return InvocationLevel::Normal;
    // Damaged saves and other players can send any number.
    return std::clamp<int>(invocationLevels[index], 0, InvocationLevel::Count - 1);
}
int SkillComponent::GetInvocationLevelOf(const SkillData& skill) const {
    return GetInvocationLevelAt(IndexOf(dataIds, skill.id));
}
List<SkillData*> SkillComponent::EnumerateInvokingSkills() const {
    List<SkillData*> skills;
    for (const InvokingSkill& skill : invokingSkills)
        skills.push_back(&Data::skillData.Get(skill.DataId));
    return skills;
}
bool SkillComponent::IsInvoking(const SkillData& skill) const {
    return std::ranges::any_of(
        invokingSkills, [&](const InvokingSkill& running) { return running.DataId == skill.id; });
}

// An empty `fits` accepts every skill that has a record; EnumerateAllHaveSkills relies on this.
List<SkillData*> SkillComponent::SearchSkills(const Test& fits) const {
    List<SkillData*> skills;
    for (int id : dataIds)
        if (SkillData* skill = Data::skillData.Find(id); skill && (!fits || fits(*skill)))
            skills.push_back(skill);
    return skills;
}
List<SkillData*> SkillComponent::SearchSkillsTypesOf(std::initializer_list<int> wanted) const {
    // The bit mask rules out most misses before the slots are searched.
    if (!HasSkillsTypesOf(wanted)) return {};
    return SearchSkills([&](const SkillData& s) { return std::ranges::count(wanted, s.type) > 0; });
}
// Gives at most one skill for each category, in the order of `categories` rather than of the
// slots.
List<SkillData*> SkillComponent::SearchSkillsCategoriesOf(
    std::initializer_list<int> categories) const {
    List<SkillData*> skills;
    for (int category : categories)
        if (SkillData* skill = SearchSkillCategoryOf(category)) skills.push_back(skill);
    return skills;
}
SkillData* SkillComponent::SearchSkillIdOf(int id) const {
    // Empty slots hold −1, so without the first test a search for −1 would find them.
    return id != -1 && std::ranges::count(dataIds, id) ? Data::skillData.Find(id) : nullptr;
}
SkillData* SkillComponent::SearchSkillCategoryOf(int category) const {
    for (int id : dataIds)
        if (SkillData* skill = Data::skillData.Find(id); skill && skill->category == category)
            return skill;
    return nullptr;
}
SkillData* SkillComponent::SearchSkillTypeOf(int type) const {
    if (!HasSkillTypeOf(type)) return nullptr;
    for (int id : dataIds)
        if (SkillData* skill = Data::skillData.Find(id); skill && skill->type == type) return skill;
    return nullptr;
}
bool SkillComponent::HasSkillsTypesOf(std::initializer_list<int> wanted) const {
    return std::ranges::any_of(wanted, [&](int type) { return HasSkillTypeOf(type); });
}

// Slots are tried in order and the first success wins, so earlier slots have priority. If two
// usable skills each hit half of the time, the first is chosen in 1/2 of the calls, the second in
// 1/4, and none in 1/4.
SkillData* SkillComponent::ChooseSkillByInvocationLevel(Entity& user, Entity* opponent) const {
    for (int i = 0; i < maxSlotNum; i++) {
        SkillData* skill = GetSkillAt(i);
        if (!skill || skill->Check(SkillData::FLAG_INVOKE_WHEN_DEFENCE)) continue;
        // Recovery is tested with the user as the target, everything else with the opponent.
        Entity* target = skill->type == SkillData::TYPE_RECOVERY ? &user : opponent;
        if (SkillSystem::CanUseSkill(user, target, skill, true) &&
            Random::Hits(Define::SKILL_INVOCATION_RATES[GetInvocationLevelAt(i)]))
            return skill;
    }
    return nullptr;
}

// The skill now in the slot is checked before the new one, so a skill in use for work can be
// neither replaced nor removed.
ResultOfSetSkill SkillComponent::CanSetSkill(int index, int skillId, const Entity& e) const {
    if (const SkillData* now = GetSkillAt(index); now && UsesForWork(e, *now))
        return {false, UsingForWork};
    if (skillId == -1) return {};
    const SkillData& skill = Data::skillData.Get(skillId);
    if (!MayLearn(e, skill)) return {false, JobGroupLimited};
    for (int i = 0; i < maxSlotNum; i++) {
        const SkillData* other = GetSkillAt(i);
        if (!other) continue;
        if (other->id == skillId) return {false, SkillDataIdDuplicated};
        // The slot being filled is exempt from the type rule, since its old skill leaves: a skill
        // may replace another of its own type. The same id is refused even there.
        if (i != index && other->type == skill.type &&
            !skill.Check(SkillData::FLAG_TYPE_DUPLICATE_OK))
            return {false, SkillTypeDuplicated};
    }
    return {};
}

ResultOfSetSkill SkillComponent::SetSkillAt(int index, int skillId, Entity& e, bool force,
                                            bool changeStock) {
    // Applies even with `force`, because the lists are indexed below.
    if (index < 0 || index >= maxSlotNum) return {false, OutOfSlotRange};
    if (!force)
        if (ResultOfSetSkill result = CanSetSkill(index, skillId, e); !result.Can) return result;

    // Must be read before the slot is overwritten; the stock, the equipment check and the event
    // need it.
    SkillData* old = Data::skillData.Find(dataIds[index]);
    SkillData* skill = skillId == -1 ? nullptr : &Data::skillData.Get(skillId);
    if (changeStock && old) {
        old->AddStock(1);
        if (old->isUnfound()) old->Find(true);
    }
    if (changeStock && skill) skill->SubStock(1);
    dataIds[index] = skillId;
    // The frequency belonged to the former skill, so the new one starts at Normal.
    invocationLevels[index] = InvocationLevel::Normal;
    // Must come before the equipment check and the events, so that `types` no longer includes the
    // removed skill.
    RenewTypes();
    if (old) {
        TakeOffUnmastered(e, *old);
        e.world().Send(EventType::RemovedSkill, {&e, old});
    }
    if (skill) e.world().Send(EventType::SetSkill, {&e, skill});
    return {};
}

void SkillComponent::RemoveAllSkills(Entity& e, bool force) {
    // Without `force`, a skill in use for work stays and the loop goes on to the next slot.
    // Removed skills return to the stock.
    for (int i = 0; i < maxSlotNum; i++) RemoveSkillAt(i, e, force);
}
void SkillComponent::SetInvocationLevelAt(int index, int invocationLevel) {
    // The level is stored as given; GetInvocationLevelAt limits it when it is read.
    if (index >= 0 && index < maxSlotNum) invocationLevels[index] = invocationLevel;
}
bool SkillComponent::ExtendSlot(int num, int max) {
    // All or nothing: 4 slots plus 2 with a maximum of 5 is refused, and the number stays 4.
    if (maxSlotNum + num > max) return false;
    maxSlotNum += num;
    RenewTypes();
    return true;
}

// Also gives the lists the right length, because old or damaged saves may have shorter ones.
void SkillComponent::RenewTypes() {
    // A negative number would become a huge size_t.
    size_t slots = size_t(std::max(maxSlotNum, 0));
    // The lists only grow here. Entries beyond maxSlotNum are kept.
    if (dataIds.size() < slots) dataIds.resize(slots, -1);
    if (invocationLevels.size() < dataIds.size())
        invocationLevels.resize(dataIds.size(), InvocationLevel::Normal);
    types = 0;
    // Type 3 sets bit 3, that is 8. The 1 is 64 bits wide so that types above 31 work, and a type
    // must be below 64. Empty slots have no record and set nothing.
    for (int id : dataIds)
        if (const SkillData* skill = Data::skillData.Find(id)) types |= uint64_t(1) << skill->type;
}

}  // namespace game
