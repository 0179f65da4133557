#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Work on building sites.
namespace game {

void Ai::UpdateConstruct(Entity& e) { GoStrolling(e); }
void Ai::ExitConstruct(Entity&) {}

}  // namespace game
