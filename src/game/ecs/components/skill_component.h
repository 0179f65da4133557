#pragma once
#include "game/data/skill_info.h"
#include "game/ecs/save_fields.h"

namespace game {

// The skills of a character, by slot.
struct SkillComponent {
    int maxSlotNum = 0;
    List<int> dataIds;  // −1 where a slot is empty
    List<int> invocationLevels;
    List<InvokingSkill> invokingSkills;  // at work now

    void Saved(auto& io) { io(Byte(maxSlotNum), dataIds, invocationLevels, invokingSkills); }
};

}  // namespace game
