#pragma once
#include <functional>
#include "game/screens/screen_ref.h"

namespace game {

// A door to other players. Without a service nobody is behind it; a game that is too old for the
// others stays outside; and they want to know whom they meet.
SubFormRef BehindService(std::function<SubFormRef()> create);
bool PushSubFormWithCheckVersionUp(std::function<SubFormRef()> create);  // … and opens it

}  // namespace game
