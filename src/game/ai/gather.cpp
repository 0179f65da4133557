#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Gathering wood, hay and stone, and bringing them home.
namespace game {

void Ai::EnterGather(Entity&) {}
void Ai::UpdateGather(Entity& e) { GoStrolling(e); }
void Ai::ExitGather(Entity&) {}
bool Ai::DecideGathering(Entity&) { return false; }
bool Ai::ScrGather(Entity& e, Command&) { return SkipCommand(e); }

}  // namespace game
