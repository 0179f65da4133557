#include "game/view/cursor_render_system.h"

namespace game {

void CursorRenderSystem::Init(World&) {}

bool CursorRenderSystem::NeedsUpdate(int) { return false; }

void CursorRenderSystem::Update(int) {}

bool CursorRenderSystem::NeedsDrawDynamic() { return false; }

void CursorRenderSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
