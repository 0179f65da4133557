#pragma once
#include "game/game.h"

namespace game {
class Entity;
struct JobData;

void ChangeJob(Entity& person, const JobData& job);  // the trade and its clothes

// The ruler takes on the next rank of his trade, if there is one: new clothes, more room for
// skills, and abilities that begin anew with all the experience that he has.
void PromoteKing(Entity& king);

}  // namespace game
