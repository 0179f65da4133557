#include "game/map/replace_system.h"

namespace game {

void ReplaceSystem::Init(World&) {}

bool ReplaceSystem::NeedsUpdate(int) { return false; }

void ReplaceSystem::Update(int) {}

bool ReplaceSystem::NeedsDraw() { return false; }

void ReplaceSystem::Draw(morvo::Graphics&) {}

bool ReplaceSystem::NeedsDrawDynamic() { return false; }

void ReplaceSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
