#include "game/ai/ai_system.h"
#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Carrying things: to a store, on a cart, out of the way.
namespace game {

void AISystem::PickUp(Entity&, int) {}
void AISystem::DropOff(Entity&) {}
void AISystem::DropGatherableIfCarrying(Entity&) {}

void Ai::UpdateLift(Entity& e) { GoStrolling(e); }
void Ai::ExitLift(Entity&) {}
void Ai::EnterTransport(Entity&) {}
void Ai::UpdateTransport(Entity& e) { GoStrolling(e); }
void Ai::ExitTransport(Entity&) {}
bool Ai::ScrLift(Entity& e, Command&) { return SkipCommand(e); }

}  // namespace game
