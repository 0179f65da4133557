#include "game/view/camera_scroll_system.h"

namespace game {

void CameraScrollSystem::Init(World&) {}

bool CameraScrollSystem::NeedsUpdate(int) { return false; }

void CameraScrollSystem::Update(int) {}

bool CameraScrollSystem::NeedsDraw() { return false; }

void CameraScrollSystem::Draw(morvo::Graphics&) {}

}  // namespace game
