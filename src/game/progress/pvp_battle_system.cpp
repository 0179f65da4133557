#include "game/progress/pvp_battle_system.h"

namespace game {

void PvPBattleSystem::Init(World&) {}

bool PvPBattleSystem::NeedsUpdate(int) { return false; }

void PvPBattleSystem::Update(int) {}

bool PvPBattleSystem::NeedsDrawDynamic() { return false; }

void PvPBattleSystem::DrawDynamic(morvo::Graphics&) {}

void PvPBattleSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
