#pragma once
#include "game/data/base_data.h"

// Events that start with the next update of the world instead of immediately (event_scripts.h).
namespace game::AppData {

void ExecDelayEvent(int id);
void ExecDelayEvent(const Ints2& script);
bool IsInScene();  // a script continues within seconds; other messages would interrupt it

}  // namespace game::AppData
