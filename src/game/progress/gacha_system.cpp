#include "game/progress/gacha_system.h"

namespace game {

void GachaSystem::Init(World&) {}

bool GachaSystem::NeedsDraw() { return false; }

void GachaSystem::Draw(morvo::Graphics&) {}

void GachaSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
