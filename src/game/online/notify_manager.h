#pragma once
#include <string>
#include <vector>

// What notices of the device have brought to the game. The words wait in the preferences until a
// realm is there to take them. On a desktop none come.
namespace game::NotifyManager {

void UpdateValues();
std::vector<std::string> TakeValues();  // the newest first

void DoNotify();  // the player leaves; the game plans no notices of its own
void DoCancel();  // … and is back

}  // namespace game::NotifyManager
