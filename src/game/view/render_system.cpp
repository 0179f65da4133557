#include "game/view/render_system.h"

namespace game {

void RenderSystem::Init(World&) {}

bool RenderSystem::NeedsLateUpdate() { return false; }

void RenderSystem::LateUpdate() {}

}  // namespace game
