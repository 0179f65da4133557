#pragma once
#include "game/game.h"

namespace game {
class Entity;

// Ask the player for a new name.
void ShowResidentNameInputPanel(Entity& resident);
void ShowTownNameInputPanel(Entity& town);

}  // namespace game
