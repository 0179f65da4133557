#include "game/view/camera_system.h"

namespace game {

void CameraSystem::Init(World&) {}

bool CameraSystem::NeedsUpdate(int) { return false; }

void CameraSystem::Update(int) {}

}  // namespace game
