#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// What monsters and animals do.
namespace game {

void Ai::EnterMonsterIdle(Entity&) {}
void Ai::UpdateMonsterNone(Entity& e) { GoStrolling(e); }
void Ai::UpdateMonsterSleep(Entity& e) { GoStrolling(e); }
void Ai::UpdateMonsterPatrol(Entity& e) { GoStrolling(e); }
void Ai::UpdateMonsterIdle(Entity& e) { GoStrolling(e); }
void Ai::UpdateMonsterCarried(Entity& e) { GoStrolling(e); }
void Ai::ExitMonsterSleep(Entity&) {}

}  // namespace game
