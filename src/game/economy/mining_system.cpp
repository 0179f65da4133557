#include "game/economy/mining_system.h"

namespace game {

void MiningSystem::Init(World&) {}

bool MiningSystem::NeedsUpdate(int) { return false; }

void MiningSystem::Update(int) {}

bool MiningSystem::NeedsDrawDynamic() { return false; }

void MiningSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
