/*
 * Keeps updating and drawing switched off: both checks answer false, and the other methods are
 * empty.
 */
#include "game/town/town_area_render_system.h"

namespace game {

void TownAreaRenderSystem::Init(World&) {}

bool TownAreaRenderSystem::NeedsUpdate(int) { return false; }

void TownAreaRenderSystem::Update(int) {}

bool TownAreaRenderSystem::NeedsDrawDynamic() { return false; }

void TownAreaRenderSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
