#pragma once
#include <exception>
#include <string>

#include "game/game.h"

// Errors that were caught, so that only the failing part stops: a system, an event handler, a
// screen, a person.
namespace game::Faults {

// Counts the error. The first one in each place ("TownSystem.Update") is also written to the log.
void Report(const std::string& place, const std::exception& error);
int Count();  // since the program began

}  // namespace game::Faults
