#pragma once
#include <functional>
#include <string>

#include "game/game.h"

namespace game {

// Asks what the ruler is called; `then` hears it only if the player confirms.
void AskRulerName(const std::string& now, std::function<void(const std::string&)> then);

}  // namespace game
