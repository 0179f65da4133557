#pragma once
#include "game/game.h"

// The settings of the player, by the value type (touch_kind.h) of their control. A change is saved
// and takes effect at once.
namespace game::Settings {

int Get(int type);
void Set(int type, int value);

// Sets the saved volumes. Call it at the start of the program.
void ApplyVolumes();

}  // namespace game::Settings
