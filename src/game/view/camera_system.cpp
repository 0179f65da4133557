#include "game/view/camera_system.h"

#include "base/coordinate.h"
#include "game/ecs/components.h"
#include "game/ecs/save_stream.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/game_form.h"

namespace game {

void CameraSystem::Init(World& world) {
    world.CreateCamera().camera().angle = 45;
    const auto& town = AppData::Get().frmGame_;
    if (!town || !world.findMap()) return;
    const int cell = world.isLoaded() ? 140 : 80;  // the first land of a new realm
    const Pos start =
        Coordinate::CellLocationToIsometric(cell, cell, world.map().stepX, world.map().stepZ);
    town->SetCursor(start.x, start.y);
    AppData::Saved(AppData::SAVEI_CURSOR_X) = start.x;
    AppData::Saved(AppData::SAVEI_CURSOR_Y) = start.y;
}

bool CameraSystem::NeedsUpdate(int) { return false; }
void CameraSystem::Update(int) {}

void CameraSystem::SetCameraPosition(float x, float y) {
    if (Entity* camera = world().camera()) camera->position().x = x, camera->position().y = y;
}

void CameraSystem::Saved(auto& io) {
    io.Count(getScaleRange_tmp);
    for (int& scale : getScaleRange_tmp) io(scale);
}
void CameraSystem::Serialize(SaveWriter& out) { Saved(out); }
void CameraSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
