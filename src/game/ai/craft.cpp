#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Making things at home, and fetching what that takes.
namespace game {

void Ai::EnterCraft(Entity&) {}
void Ai::UpdateCraft(Entity& e) { GoStrolling(e); }
void Ai::ExitCraft(Entity&) {}
void Ai::UpdateSupplyMaterial(Entity& e) { GoStrolling(e); }
void Ai::ExitSupplyMaterial(Entity&) {}

}  // namespace game
