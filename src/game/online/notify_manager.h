#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/main/connect_form.h"

// What notices of the device have brought to the game. The words wait in the preferences until a
// realm is there to take them. On a desktop none come.
namespace game::NotifyManager {

void UpdateValues();
std::vector<std::string> TakeValues();  // the newest first

// A notice on this device in `delay` ms, or at once on a friend's. `option` tells the host more, in
// words like "@level 2".
void SendString(int id, int64_t delay, const std::string& text, const std::string& option = "");
void SendText(int id, int64_t delay, const std::string& text, const std::string& option = "");
Fetch<bool> SendPushString(int id, std::string friendId, std::string text, std::string option = "");
Fetch<bool> SendPushText(int id, std::string friendId, std::string text, std::string option = "");

void DoNotify();  // the player leaves; the game plans no notices of its own
void DoCancel();  // … and is back

}  // namespace game::NotifyManager
