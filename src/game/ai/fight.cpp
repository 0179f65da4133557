#include "game/ai/ai_system.h"
#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Fights, falls, rescues, and the watch on the tower.
namespace game {

bool AISystem::SearchAndRescue(Entity&) { return false; }
bool AISystem::SearchAndRecovery(Entity&) { return false; }
bool AISystem::SearchAndBattle(Entity&) { return false; }
void AISystem::StartBattle(Entity&, Entity&) {}

void Ai::UpdateBattle(Entity& e) { GoStrolling(e); }
void Ai::ExitBattle(Entity&) {}
void Ai::EnterDown(Entity&) {}
void Ai::UpdateDown(Entity& e) { GoStrolling(e); }
void Ai::ExitDown(Entity&) {}
void Ai::UpdateRescue(Entity& e) { GoStrolling(e); }
void Ai::ExitRescue(Entity&) {}
void Ai::EnterLookout(Entity&) {}
void Ai::UpdateLookout(Entity& e) { GoStrolling(e); }
void Ai::ExitLookout(Entity&) {}
void Ai::UpdateDestroying(Entity& e) { GoStrolling(e); }
void Ai::EnterRecovery(Entity&) {}
void Ai::UpdateRecovery(Entity& e) { GoStrolling(e); }
void Ai::ExitRecovery(Entity&) {}
void Ai::EnterRaiding(Entity&) {}
void Ai::UpdateRaiding(Entity& e) { GoStrolling(e); }
void Ai::ExitRaiding(Entity&) {}
bool Ai::DecideRaid(Entity&) { return false; }

}  // namespace game
