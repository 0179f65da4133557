#pragma once

#include <span>
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;

// The keys for the selected row in this update. `left`, `right` and `decideHeld` repeat while the
// key is held.
struct Keys {
    bool left = false, right = false, decide = false, decideHeld = false;
};

// A tool of the developer menu. Both functions can throw; the menu shows the error and continues.
struct Row {
    const char* label;
    std::string (*value)(DebugForm&);  // right column; only called while it is visible
    void (*act)(DebugForm&, const Keys&);
};

// The index is the number of the row on the screen. Rows 0 to 130 must keep their numbers, so add
// new tools at the end.
std::span<const Row> Rows();

// ---- For rows that choose one of `count` things
int Cycle(int index, int count, const Keys& keys);

// An error that a tool causes on purpose. The menu does not catch it.
struct IntendedError : std::out_of_range {
    using std::out_of_range::out_of_range;
};

}  // namespace game
