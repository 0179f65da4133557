#pragma once

namespace game {

// Words of play scripts for this game. host/scripted/script.h lists them.
void TeachScriptWords();

}  // namespace game
