#pragma once
#include <functional>
#include "game/screens/screen_ref.h"

namespace game {

// The screen that `create` makes, if the player can meet others now; else one that tells why not:
// there is no service, or the game is too old for it. A player without a nickname is asked for one
// first.
SubFormRef BehindService(std::function<SubFormRef()> create);
bool PushSubFormWithCheckVersionUp(std::function<SubFormRef()> create);  // … and opens it

}  // namespace game
