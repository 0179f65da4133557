#include "game/progress/high_speed_mode_system.h"

namespace game {

void HighSpeedModeSystem::Init(World&) {}

bool HighSpeedModeSystem::NeedsUpdate(int) { return false; }

void HighSpeedModeSystem::Update(int) {}

bool HighSpeedModeSystem::NeedsDraw() { return false; }

void HighSpeedModeSystem::Draw(morvo::Graphics&) {}

void HighSpeedModeSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
