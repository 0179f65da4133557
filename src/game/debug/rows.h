#pragma once

#include <span>
#include <string>

#include "game/game.h"

namespace game {

class DebugForm;

// What is pressed for the chosen row in this update. Left, right and decideHeld repeat while held.
struct Keys {
    bool left = false, right = false, decide = false, decideHeld = false;
};

// A tool of the developer menu. Both functions may throw: the menu says so and goes on.
struct Row {
    const char* label;
    std::string (*value)(DebugForm&);  // right column; asked only while it can be seen
    void (*act)(DebugForm&, const Keys&);
};

// The place is the row's number on the screen. Rows 0 to 130 keep theirs; new tools go to the end.
std::span<const Row> Rows();

// ---- For rows that step through `count` things
int Cycle(int index, int count, const Keys& keys);

// An error that a row means to raise: the menu does not catch it.
struct IntendedError : std::out_of_range {
    using std::out_of_range::out_of_range;
};

}  // namespace game
