#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Home, to bed, and up again.
namespace game {

void Ai::EnterGoHome(Entity&) {}
void Ai::UpdateGoHome(Entity& e) { GoStrolling(e); }
void Ai::ExitGoHome(Entity&) {}
void Ai::EnterSleeping(Entity&) {}
void Ai::UpdateSleeping(Entity& e) { GoStrolling(e); }
void Ai::ExitSleeping(Entity&) {}

}  // namespace game
