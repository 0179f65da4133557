#include "game/view/camera_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void CameraSystem::Init(World&) {}

bool CameraSystem::NeedsUpdate(int) { return false; }

void CameraSystem::Update(int) {}

void CameraSystem::Saved(auto& io) {
    io.Count(getScaleRange_tmp);
    for (int& scale : getScaleRange_tmp) io(scale);
}
void CameraSystem::Serialize(SaveWriter& out) { Saved(out); }
void CameraSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
