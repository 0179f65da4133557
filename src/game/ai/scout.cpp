#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Looking out for new land, and making waste land green.
namespace game {

void Ai::EnterWastelandRestoring(Entity&) {}
void Ai::UpdateWastelandRestoring(Entity& e) { GoStrolling(e); }
void Ai::ExitWastelandRestoring(Entity&) {}
void Ai::EnterScouting(Entity&) {}
void Ai::UpdateScouting(Entity& e) { GoStrolling(e); }
void Ai::ExitScouting(Entity&) {}
bool Ai::DecideWastelandRestoring(Entity&) { return false; }
bool Ai::DecideScouting(Entity&) { return false; }

}  // namespace game
