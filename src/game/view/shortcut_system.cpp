#include "game/view/shortcut_system.h"

namespace game {

void ShortcutSystem::Init(World&) {}

bool ShortcutSystem::NeedsUpdate(int) { return false; }

void ShortcutSystem::Update(int) {}

bool ShortcutSystem::NeedsDraw() { return false; }

void ShortcutSystem::Draw(morvo::Graphics&) {}

}  // namespace game
