#pragma once

namespace game {

// What played scripts can say about the game; host/scripted/script.h lists it.
void TeachScriptWords();

}  // namespace game
