#pragma once
#include <functional>
#include <string>

#include "game/game.h"

namespace game {

// Asks for the name of the ruler. `then` is called only if the player confirms.
void AskRulerName(const std::string& now, std::function<void(const std::string&)> then);

}  // namespace game
