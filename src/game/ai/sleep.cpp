#include "game/ai/ai_system.h"
#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Home, to bed, and up again.
namespace game {

void AISystem::Sleep(Entity&) {}
void AISystem::WakeUp(Entity&) {}
void AISystem::WakeUpAndKeep(Entity&, int) {}

void Ai::EnterGoHome(Entity&) {}
void Ai::UpdateGoHome(Entity& e) { GoStrolling(e); }
void Ai::ExitGoHome(Entity&) {}
void Ai::EnterSleeping(Entity&) {}
void Ai::UpdateSleeping(Entity& e) { GoStrolling(e); }
void Ai::ExitSleeping(Entity&) {}

}  // namespace game
