#include "game/town/owner_player_system.h"

namespace game {

void OwnerPlayerSystem::Init(World&) {}

bool OwnerPlayerSystem::NeedsUpdate(int) { return false; }

void OwnerPlayerSystem::Update(int) {}

bool OwnerPlayerSystem::NeedsDrawDynamic() { return false; }

void OwnerPlayerSystem::DrawDynamic(morvo::Graphics&) {}

void OwnerPlayerSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
