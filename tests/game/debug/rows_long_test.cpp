#include "game/debug/rows.h"
#include "game/fixture/toolbox.h"

using namespace game;

TEST_CASE("each tool can be the first") {
    for (int kind = 0; kind < Toolbox::KINDS; kind++)
        for (auto [row, key] : EveryToolPress()) {
            CAPTURE(kind);
            CAPTURE(Rows()[row].label);
            CAPTURE(key);
            Toolbox(kind).Use(row, key);
        }
}
