#pragma once
#include <functional>

#include "game/game.h"
#include "io/stream.h"

namespace game {

// Returns a function that packs the saves on a worker thread, for service/backup.h. Empty if no
// realm is loaded.
std::function<morvo::Bytes()> PackForBackup();

}  // namespace game
