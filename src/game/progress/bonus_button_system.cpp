#include "game/progress/bonus_button_system.h"

namespace game {

void BonusButtonSystem::Init(World&) {}

bool BonusButtonSystem::NeedsUpdate(int) { return false; }

void BonusButtonSystem::Update(int) {}

bool BonusButtonSystem::NeedsDraw() { return false; }

void BonusButtonSystem::Draw(morvo::Graphics&) {}

void BonusButtonSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
