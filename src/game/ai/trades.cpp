#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Work in the field and in workshops.
namespace game {

void Ai::EnterRepairing(Entity&) {}
void Ai::UpdateRepairing(Entity& e) { GoStrolling(e); }
void Ai::ExitRepairing(Entity&) {}
void Ai::EnterFarming(Entity&) {}
void Ai::UpdateFarming(Entity& e) { GoStrolling(e); }
void Ai::ExitFarming(Entity&) {}
void Ai::UpdateCaptureAnimal(Entity& e) { GoStrolling(e); }
void Ai::ExitCaptureAnimal(Entity&) {}
void Ai::EnterBreeding(Entity&) {}
void Ai::UpdateBreeding(Entity& e) { GoStrolling(e); }
void Ai::ExitBreeding(Entity&) {}
void Ai::UpdateMining(Entity& e) { GoStrolling(e); }
void Ai::ExitMining(Entity&) {}
void Ai::EnterResearching(Entity&) {}
void Ai::UpdateResearching(Entity& e) { GoStrolling(e); }
void Ai::UpdateSurveying(Entity& e) { GoStrolling(e); }
void Ai::ExitSurveying(Entity&) {}
void Ai::EnterCollecting(Entity&) {}
void Ai::UpdateCollecting(Entity& e) { GoStrolling(e); }
void Ai::ExitCollecting(Entity&) {}
bool Ai::DecideRepairing(Entity&) { return false; }
bool Ai::DecideFarming(Entity&) { return false; }
bool Ai::DecideCapturingAnimal(Entity&) { return false; }
bool Ai::DecideBreeding(Entity&) { return false; }
bool Ai::DecideCollecting(Entity&) { return false; }

}  // namespace game
