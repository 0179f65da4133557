#include "game/view/info_system.h"

namespace game {

void InfoSystem::Init(World&) {}

bool InfoSystem::NeedsUpdate(int) { return false; }

void InfoSystem::Update(int) {}

bool InfoSystem::NeedsDraw() { return false; }

void InfoSystem::Draw(morvo::Graphics&) {}

}  // namespace game
