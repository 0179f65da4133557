#pragma once
#include "game/game.h"

namespace game {
class Entity;
struct SkillData;

// How often a person uses a skill.
namespace InvocationLevel {
enum : int { High, Normal, Low, Count };
}

struct SkillInfo {
    int DataId = -1;
    int InvocationLevel = InvocationLevel::Normal;
    SkillData* Data() const;
    static const SkillInfo Null;
};
inline constexpr SkillInfo SkillInfo::Null{};

// A chosen skill and its target.
struct SkillTarget {
    Entity* Target = nullptr;
    SkillInfo Info;
    bool IsNull() const { return Info.DataId == -1; }
    static const SkillTarget Null;
};
inline constexpr SkillTarget SkillTarget::Null{};

// An active boost, and the number of blows for which it remains.
struct InvokingSkill {
    int DataId = -1, RemainingUseCount = 0;
    void Saved(auto& io) { io(DataId, RemainingUseCount); }
};

}  // namespace game
