#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Those who come by ship.
namespace game {

void Ai::EnterVisitorGoHome(Entity&) {}
void Ai::UpdateVisitorGoHome(Entity& e) { GoStrolling(e); }
void Ai::ExitVisitorGoHome(Entity&) {}
void Ai::EnterVisitorReturnExit(Entity&) {}
void Ai::UpdateVisitorReturnExit(Entity& e) { GoStrolling(e); }
void Ai::ExitVisitorReturnExit(Entity&) {}
void Ai::UpdateVisitorWandering(Entity& e) { GoStrolling(e); }
void Ai::UpdateVisitorDown(Entity& e) { GoStrolling(e); }
void Ai::UpdateVisitorGoGate(Entity& e) { GoStrolling(e); }
void Ai::UpdateVisitorVisitTown(Entity& e) { GoStrolling(e); }
void Ai::ExitVisitorVisitTown(Entity&) {}

}  // namespace game
