#pragma once
#include "game/game.h"

namespace game {
class Entity;

void ShowResidentNameInputPanel(Entity& resident);

}  // namespace game
