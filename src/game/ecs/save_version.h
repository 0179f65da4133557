#pragma once
#include "game/game.h"

namespace game {

// Every change of what a realm's save looks like takes the next number and says here what it is.
// Whoever reads the changed record asks for it:
//
//     if (io.version() >= SAVE_AREAS_WITHOUT_MARKS) …
//
// A realm saved before each change is kept under tests/saves and must load for ever.
enum SaveVersion : int {
    SAVE_FIRST = 164,          // the first that any player had
    SAVE_AREAS_WITHOUT_MARKS,  // the map's rows of areas lost a byte that said nothing
    SAVE_EMPTY_IS_NOT_NONE,    // an emptied chest and a finished way differ from none at all
    SAVE_END,
    LAST_SAVEDATA_VERSION = SAVE_END - 1,
};

}  // namespace game
