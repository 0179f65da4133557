#include "game/view/status_render_system.h"

namespace game {

void StatusRenderSystem::Init(World&) {}

bool StatusRenderSystem::NeedsDraw() { return false; }

void StatusRenderSystem::Draw(morvo::Graphics&) {}

}  // namespace game
