#pragma once
#include "game/game.h"

// The player's settings, by the value type (touch_kind.h) of the control that changes them. Each is
// kept in a save and takes effect at once.
namespace game::Settings {

int Get(int type);
void Set(int type, int value);

// Volumes as they are kept; at the start of the program.
void ApplyVolumes();

}  // namespace game::Settings
