#include "game/ai/ai_system.h"
#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Fights, falls, rescues, and the watch on the tower.
namespace game {

bool AISystem::SearchAndBattle(Entity&) { return false; }
void AISystem::StartBattle(Entity&, Entity&) {}

void Ai::UpdateBattle(Entity& e) { GoStrolling(e); }
void Ai::ExitBattle(Entity&) {}
void Ai::EnterLookout(Entity&) {}
void Ai::UpdateLookout(Entity& e) { GoStrolling(e); }
void Ai::ExitLookout(Entity&) {}
void Ai::UpdateDestroying(Entity& e) { GoStrolling(e); }
void Ai::EnterRaiding(Entity&) {}
void Ai::UpdateRaiding(Entity& e) { GoStrolling(e); }
void Ai::ExitRaiding(Entity&) {}
bool Ai::DecideRaid(Entity&) { return false; }

}  // namespace game
