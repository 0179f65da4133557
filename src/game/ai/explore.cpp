#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Out into the mist, back to town, and with the others against a boss.
namespace game {

void Ai::UpdateExplore(Entity& e) { GoStrolling(e); }
void Ai::ExitExplore(Entity&) {}
void Ai::EnterGoTown(Entity&) {}
void Ai::UpdateGoTown(Entity& e) { GoStrolling(e); }
void Ai::ExitGoTown(Entity&) {}
void Ai::EnterConquering(Entity&) {}
void Ai::UpdateConquering(Entity& e) { GoStrolling(e); }
void Ai::ExitConquering(Entity&) {}

}  // namespace game
