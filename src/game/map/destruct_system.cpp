#include "game/map/destruct_system.h"

namespace game {

void DestructSystem::Init(World&) {}

bool DestructSystem::NeedsUpdate(int) { return false; }

void DestructSystem::Update(int) {}

bool DestructSystem::NeedsDraw() { return false; }

void DestructSystem::Draw(morvo::Graphics&) {}

bool DestructSystem::NeedsDrawDynamic() { return false; }

void DestructSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
