#pragma once
#include "game/game.h"

namespace game {
class Entity;
struct JobData;

void ChangeJob(Entity& person, const JobData& job);  // also changes the clothes

// Gives the ruler the next rank of the job, if there is one: new clothes and more slots for skills.
// The abilities start again at level 1 with all the experience collected so far.
void PromoteKing(Entity& king);

}  // namespace game
