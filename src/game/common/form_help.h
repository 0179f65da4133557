// Part of the kit: the screens of this game have shorter ways (connect_form.h, sub_form.h).
#pragma once
#include <functional>
#include <string>

#include "base/ref.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}

namespace game {
class ConnectForm;

// Covers the screen while a worker runs `func`, which leaves its result somewhere itself. `onPop`
// gets −1 if it failed.
Ref<ConnectForm> MakeConnectForm(std::function<void()> func, int hintFlag, int label,
                                 std::function<void(int result)> onPop = {});
void DrawBackForm(morvo::Graphics& g);  // the form below the top one; nothing if there is none

namespace AppData {
// What the player can do about the last request that failed, or about none.
std::string GetHttpErrorText();
bool IsPriorityPerformance();  // rather fast than beautiful, also before a realm begins
}  // namespace AppData

}  // namespace game
