#pragma once
#include <functional>

#include "game/game.h"
#include "io/stream.h"

namespace game {

// How a worker packs the saves for service/backup.h; nothing while no realm is played.
std::function<morvo::Bytes()> PackForBackup();

}  // namespace game
