#pragma once
#include "game/game.h"

namespace game::AppData {

// Teaches texts the little pictures that <pic=KEY> puts into them, once the sets com and game are
// loaded.
void AddPictographs();

}  // namespace game::AppData
