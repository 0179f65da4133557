// Part of the kit: the screens of this game use shorter functions (connect_form.h, sub_form.h).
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

// Covers the screen while a worker thread runs `func`, which stores its result itself. `onPop` gets
// −1 if it has failed.
Ref<ConnectForm> MakeConnectForm(std::function<void()> func, int hintFlag, int label,
                                 std::function<void(int result)> onPop = {});
void DrawBackForm(morvo::Graphics& g);  // draws the form below the top one, if there is one

namespace AppData {
// What the player can do about the last failed request. If no request has failed, a general text.
std::string GetHttpErrorText();
bool IsPriorityPerformance();  // speed is more important than looks; works without a realm
}  // namespace AppData

}  // namespace game
