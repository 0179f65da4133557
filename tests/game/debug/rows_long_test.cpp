#include "game/debug/rows.h"
#include "game/fixture/toolbox.h"

using namespace game;

TEST_CASE("each tool can be the first") {
    for (int kind = 0; kind < Toolbox::KINDS; kind++)
        for (int row = 0; row < int(Rows().size()); row++) {
            if (row == kErrorRow) continue;
            CAPTURE(kind);
            CAPTURE(std::string(Rows()[row].label));
            Toolbox tools(kind);
            for (int key : {KEY_LEFT, KEY_RIGHT, KEY_SELECT}) tools.Use(row, key);
        }
}
