#include "game/combat/defeat_bonus_system.h"

namespace game {

void DefeatBonusSystem::Init(World&) {}

bool DefeatBonusSystem::NeedsUpdate(int) { return false; }

void DefeatBonusSystem::Update(int) {}

bool DefeatBonusSystem::NeedsDraw() { return false; }

void DefeatBonusSystem::Draw(morvo::Graphics&) {}

bool DefeatBonusSystem::NeedsDrawDynamic() { return false; }

void DefeatBonusSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
