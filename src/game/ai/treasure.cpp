#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Chests: from where they stand to the one who can open them.
namespace game {

void Ai::EnterTreasureAnalysing(Entity&) {}
void Ai::UpdateTreasureAnalysing(Entity& e) { GoStrolling(e); }
void Ai::ExitTreasureAnalysing(Entity&) {}
bool Ai::DecideTreasureAnalysing(Entity&) { return false; }

}  // namespace game
