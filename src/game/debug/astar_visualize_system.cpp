/*
 * Answers that no dynamic drawing is needed and draws nothing.
 */
#include "game/debug/astar_visualize_system.h"

namespace game {

bool AstarVisualizeSystem::NeedsDrawDynamic() { return false; }

void AstarVisualizeSystem::DrawDynamic(morvo::Graphics&) {}

}  // namespace game
