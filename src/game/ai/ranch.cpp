#include "game/ai/ranch.h"

#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Animals: catching wild ones, and looking after those on the pastures.
namespace game {

void Ai::CarryAnimal(Entity&, Entity&) {}
void Ai::UpdateCaptureAnimal(Entity& e) { GoStrolling(e); }
void Ai::ExitCaptureAnimal(Entity&) {}
void Ai::EnterBreeding(Entity&) {}
void Ai::UpdateBreeding(Entity& e) { GoStrolling(e); }
void Ai::ExitBreeding(Entity&) {}
bool Ai::DecideCapturingAnimal(Entity&) { return false; }
bool Ai::DecideBreeding(Entity&) { return false; }

}  // namespace game
