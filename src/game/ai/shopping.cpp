#include "game/ai/states.h"
#include "game/ai/unbuilt.h"

// Buying, selling and being received.
namespace game {

void Ai::EnterStandBehindRegi(Entity&) {}
void Ai::UpdateStandBehindRegi(Entity& e) { GoStrolling(e); }
void Ai::ExitStandBehindRegi(Entity&) {}
void Ai::EnterBilling(Entity&) {}
void Ai::UpdateBilling(Entity& e) { GoStrolling(e); }
void Ai::ExitBilling(Entity&) {}
void Ai::EnterWelcoming(Entity&) {}
void Ai::UpdateWelcoming(Entity& e) { GoStrolling(e); }
void Ai::ExitWelcoming(Entity&) {}
void Ai::EnterShopping(Entity&) {}
void Ai::UpdateShopping(Entity& e) { GoStrolling(e); }
void Ai::ExitShopping(Entity&) {}
bool Ai::DecideShopping(Entity&) { return false; }

}  // namespace game
