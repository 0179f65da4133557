#include "game/view/button_system.h"

namespace game {

void ButtonSystem::Init(World&) {}

bool ButtonSystem::NeedsUpdate(int) { return false; }

void ButtonSystem::Update(int) {}

bool ButtonSystem::NeedsDraw() { return false; }

void ButtonSystem::Draw(morvo::Graphics&) {}

bool ButtonSystem::NeedsDrawDynamic() { return false; }

void ButtonSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
