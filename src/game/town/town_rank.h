#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Raises the rank by one, with all changes to the town hall, but without a message to the player.
void RaiseRank(Entity& town);

}  // namespace game
