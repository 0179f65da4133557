#pragma once
#include "game/game.h"

namespace game {
class Entity;

// One rank more, with all that the town hall gains by it, and without a word to the player.
void RaiseRank(Entity& town);

}  // namespace game
