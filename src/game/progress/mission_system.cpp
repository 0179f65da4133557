#include "game/progress/mission_system.h"

namespace game {

void MissionSystem::Init(World&) {}

bool MissionSystem::NeedsUpdate(int) { return false; }

void MissionSystem::Update(int) {}

bool MissionSystem::NeedsDraw() { return false; }

void MissionSystem::Draw(morvo::Graphics&) {}

void MissionSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
