#pragma once
#include "game/data/base_data.h"

// Events that start with the next update of the world instead of immediately (event_scripts.h).
namespace game::AppData {

void ExecDelayEvent(int id);
void ExecDelayEvent(const Ints2& script);

// What comes after such a delay is separate news.
bool IsLongDelay(const Ints2& script, int line);
// A script continues within seconds. Other events and messages would interrupt it.
bool IsInScene();

}  // namespace game::AppData
