/*
 * Uses a single row in a fresh Toolbox, so no earlier tool can have prepared the world for it.
 */
#include "game/debug/rows.h"
#include "game/fixture/toolbox.h"
#include "trials.h"

using namespace game;

TEST_CASE("each tool can be used first") {
    int rows = int(Rows().size());
    for (int i = 0; i < Trials(rows * Toolbox::KINDS); i++) {
        // The kind changes from row to row and moves on by one with each pass. Even a short run
        // meets different kinds, and rows * KINDS rounds meet each pair once.
        int row = i % rows, kind = (row + i / rows) % Toolbox::KINDS;
        if (row == kErrorRow) continue;
        CAPTURE(kind);
        CAPTURE(std::string(Rows()[row].label));
        Toolbox tools(kind);
        for (int key : {KEY_LEFT, KEY_RIGHT, KEY_SELECT}) tools.Use(row, key);
    }
}
