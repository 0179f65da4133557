#pragma once
#include "game/game.h"

// What somebody does whose work is not known on the island yet.
namespace game {
class Entity;

void GoStrolling(Entity& e);
bool SkipCommand(Entity& e);  // true: the next one follows

}  // namespace game
