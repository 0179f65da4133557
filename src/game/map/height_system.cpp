#include "game/map/height_system.h"

namespace game {

void HeightSystem::Init(World&) {}

bool HeightSystem::NeedsUpdate(int) { return false; }

void HeightSystem::Update(int) {}

}  // namespace game
