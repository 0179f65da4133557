#include "game/combat/dungeon_conquest_system.h"

namespace game {

void DungeonConquestSystem::Init(World&) {}

bool DungeonConquestSystem::NeedsUpdate(int) { return false; }

void DungeonConquestSystem::Update(int) {}

bool DungeonConquestSystem::NeedsDrawDynamic() { return false; }

void DungeonConquestSystem::DrawDynamic(morvo::Graphics&) {}

void DungeonConquestSystem::Pause(bool pauseStatus) { SetEnabled(!pauseStatus); }

}  // namespace game
