#include "game/map/map_hide_system.h"

namespace game {

void MapHideSystem::Init(World&) {}

bool MapHideSystem::NeedsUpdate(int) { return false; }

void MapHideSystem::Update(int) {}

}  // namespace game
