#include "game/map/chip_replace_system.h"

namespace game {

void ChipReplaceSystem::Init(World&) {}

bool ChipReplaceSystem::NeedsUpdate(int) { return false; }

void ChipReplaceSystem::Update(int) {}

bool ChipReplaceSystem::NeedsDraw() { return false; }

void ChipReplaceSystem::Draw(morvo::Graphics&) {}

bool ChipReplaceSystem::NeedsDrawDynamic() { return false; }

void ChipReplaceSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
