#include "game/view/menu_system.h"

namespace game {

void MenuSystem::Init(World&) {}

bool MenuSystem::NeedsUpdate(int) { return false; }

void MenuSystem::Update(int) {}

bool MenuSystem::NeedsDraw() { return false; }

void MenuSystem::Draw(morvo::Graphics&) {}

void MenuSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
