#include "game/combat/skill_system.h"

namespace game {

void SkillSystem::Init(World&) {}

bool SkillSystem::NeedsUpdate(int) { return false; }

void SkillSystem::Update(int) {}

bool SkillSystem::NeedsDrawDynamic() { return false; }

void SkillSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
