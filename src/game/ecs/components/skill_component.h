#pragma once
#include <cstdint>
#include <functional>
#include <initializer_list>

#include "base/list.h"
#include "game/common/save_fields.h"
#include "game/data/skill_info.h"

namespace game {
class Entity;
struct SkillData;

enum class ReasonOfCannotSetSkill {
    None,
    OutOfSlotRange,
    SkillDataIdDuplicated,
    SkillTypeDuplicated,
    JobGroupLimited,
    UsingForWork,
};
struct ResultOfSetSkill {
    bool Can = true;
    ReasonOfCannotSetSkill Reason = ReasonOfCannotSetSkill::None;
};

// The skills of a character, by slot.
struct SkillComponent {
    int maxSlotNum = 0;
    List<int> dataIds;  // −1: the slot is empty
    List<int> invocationLevels;
    List<InvokingSkill> invokingSkills;  // active now
    uint64_t types = 0;                  // rebuilt: a bit for each type in the slots

    using Test = std::function<bool(const SkillData&)>;
    int usingSlotNum() const;
    SkillData* GetSkillAt(int index) const;  // null: the slot is empty or does not exist
    int GetInvocationLevelAt(int index) const;
    int GetInvocationLevelOf(const SkillData& skill) const;
    List<SkillData*> EnumerateAllHaveSkills() const { return SearchSkills({}); }
    List<SkillData*> EnumerateInvokingSkills() const;
    bool IsInvoking(const SkillData& skill) const;

    // In the order of the slots. Functions for a single skill return the first one, or null.
    List<SkillData*> SearchSkills(const Test& fits) const;
    List<SkillData*> SearchSkillsTypesOf(std::initializer_list<int> types) const;
    List<SkillData*> SearchSkillsCategoriesOf(std::initializer_list<int> categories) const;
    SkillData* SearchSkillIdOf(int skillDataId) const;
    SkillData* SearchSkillCategoryOf(int category) const;
    SkillData* SearchSkillTypeOf(int type) const;
    bool HasSkill(const Test& fits) const { return !SearchSkills(fits).empty(); }
    bool HasSkillIdOf(int skillDataId) const { return SearchSkillIdOf(skillDataId); }
    bool HasSkillCategoryOf(int category) const { return SearchSkillCategoryOf(category); }
    bool HasSkillTypeOf(int type) const { return types >> type & 1; }
    bool HasSkillsTypesOf(std::initializer_list<int> types) const;
    // Chooses a skill for the next moment of a fight, according to the frequency set for each slot.
    // Null: none.
    SkillData* ChooseSkillByInvocationLevel(Entity& user, Entity* opponent) const;

    // `e` is the owner of the slots. The skill −1 empties a slot. Without `force` the rules are
    // checked.
    ResultOfSetSkill CanSetSkill(int index, int skillId, const Entity& e) const;
    ResultOfSetSkill SetSkillAt(int index, int skillId, Entity& e, bool force, bool changeStock);
    ResultOfSetSkill RemoveSkillAt(int index, Entity& e, bool force) {
        return SetSkillAt(index, -1, e, force, true);
    }
    void RemoveAllSkills(Entity& e, bool force);
    void SetInvocationLevelAt(int index, int invocationLevel);
    bool ExtendSlot(int num, int max);
    void RenewTypes();

    void Saved(auto& io) {
        io(Byte(maxSlotNum), dataIds, invocationLevels, invokingSkills);
        RenewTypes();
    }
};

}  // namespace game
