#include "game/town/coin_system.h"

namespace game {

void CoinSystem::Init(World&) {}

bool CoinSystem::NeedsUpdate(int) { return false; }

void CoinSystem::Update(int) {}

bool CoinSystem::NeedsDrawDynamic() { return false; }

void CoinSystem::DrawDynamic(morvo::Graphics&) {}

void CoinSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
