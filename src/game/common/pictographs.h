#pragma once
#include "game/game.h"

namespace game::AppData {

// Registers the icons that texts can contain as <pic=KEY>. Call it after the sets com and game were
// loaded.
void AddPictographs();

}  // namespace game::AppData
