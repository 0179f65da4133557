/*
 * Creates the camera of a world, aims it at a starting cell, and turns its angle by five degrees
 * while an arrow key repeats.
 */
#include "game/view/camera_system.h"

#include "app/canvas.h"
#include "game/common/app_data.h"
#include "game/ecs/components/camera_component.h"
#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"
#include "game/program/game_form.h"

namespace game {

void CameraSystem::Init(World& world) {
    world.CreateCamera().camera().angle = 45;
    const auto& town = AppData::Get().frmGame_;
    // The view is moved only if the town screen shows this very world and there is a map to look
    // at.
    if (!town || town->GetWorld() != &world || !world.findMap()) return;
    // A new realm is seen from the mist. The opening scene flies to the first land.
    int cell = world.isLoaded() ? 140 : 80;
    town->LookAt({cell, cell});
}

bool CameraSystem::NeedsUpdate(int frameCount) { return enabled() && frameCount == 0; }

void CameraSystem::Update(int) {
    const Canvas& canvas = Canvas::GetInstance();
    int turn = canvas.CheckKeyRepeat(KEY_RIGHT) ? 5 : canvas.CheckKeyRepeat(KEY_LEFT) ? -5 : 0;
    Entity* camera = world().camera();
    // Adding 360 keeps the remainder from becoming negative: 0 turned by −5 gives 355.
    if (turn != 0 && camera) camera->camera().angle = (camera->camera().angle + 360 + turn) % 360;
}

void CameraSystem::SetCameraPosition(float x, float y) {
    if (Entity* camera = world().camera()) camera->position().x = x, camera->position().y = y;
}

}  // namespace game
