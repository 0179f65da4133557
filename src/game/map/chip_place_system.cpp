#include "game/map/chip_place_system.h"

namespace game {

void ChipPlaceSystem::Init(World&) {}

bool ChipPlaceSystem::NeedsUpdate(int) { return false; }

void ChipPlaceSystem::Update(int) {}

bool ChipPlaceSystem::NeedsDraw() { return false; }

void ChipPlaceSystem::Draw(morvo::Graphics&) {}

bool ChipPlaceSystem::NeedsDrawDynamic() { return false; }

void ChipPlaceSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
