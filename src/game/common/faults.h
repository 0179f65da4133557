#pragma once
#include <exception>
#include <string>

#include "game/game.h"

// Faults that were caught so that only what failed stands still: a system, an event handler, a
// screen, a person.
namespace game::Faults {

// Counted each time, logged the first time in a place ("TownSystem.Update").
void Report(const std::string& place, const std::exception& error);
int Count();  // since the program began

}  // namespace game::Faults
