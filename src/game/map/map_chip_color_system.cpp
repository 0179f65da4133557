#include "game/map/map_chip_color_system.h"

namespace game {

void MapChipColorSystem::Init(World&) {}

bool MapChipColorSystem::NeedsLateUpdate() { return false; }

void MapChipColorSystem::LateUpdate() {}

}  // namespace game
