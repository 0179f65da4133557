#pragma once
#include <functional>
#include "game/screens/screen_ref.h"

namespace game {

// Answers the screen made by `create` if the player can use online functions now. Otherwise a
// message tells why not: there is no service, or this version of the game is too old. A player
// without a nickname has to choose one first.
SubFormRef BehindService(std::function<SubFormRef()> create);
bool PushSubFormWithCheckVersionUp(std::function<SubFormRef()> create);  // … and opens it

}  // namespace game
