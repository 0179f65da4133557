/*
 * Uses the debug tools in the kinds of world that Toolbox offers. Many presses share one Toolbox,
 * so a tool also has to cope with what the earlier ones left behind. The last case checks which
 * form a tool leads to.
 */
#include <algorithm>
#include <random>

#include "game/debug/rows.h"
#include "game/fixture/toolbox.h"
#include "game/screens/screen_types.h"

using namespace game;

TEST_CASE("the tools can be used one after the other in any world") {
    for (int kind = 0; kind < Toolbox::KINDS; kind++) {
        CAPTURE(kind);
        Toolbox tools(kind);
        std::vector<ToolPress> presses = EveryToolPress();
        // The seed is the kind, so each world has its own order, and a failure comes again in the
        // next run.
        std::ranges::shuffle(presses, std::mt19937(unsigned(kind)));
        for (auto [row, key] : presses) {
            CAPTURE(std::string(Rows()[row].label));
            CAPTURE(key);
            tools.Use(row, key);
        }
    }
}

TEST_CASE("each screen can be opened by its number, if the world has something to show") {
    // The row that opens a screen by number; the number goes in as the last argument of Use. It is
    // an index into Rows(), so it has to follow when rows are added before it.
    constexpr int kScreens = 27;
    for (int kind = 0; kind < Toolbox::KINDS; kind++) {
        CAPTURE(kind);
        Toolbox tools(kind);
        for (int type = 0; type < TYPE_END; type++) {
            CAPTURE(type);
            tools.Use(kScreens, KEY_SELECT, type);
        }
    }
}

TEST_CASE("a few tools leave the town screen") {
    // Pairs of a row and the form expected after selecting it. The rows are indexes too and move
    // with the table.
    constexpr struct {
        int row, form;
    } kDoors[] = {{0, AppData::FORMID_EXPEDITION_BATTLE},
                  {80, AppData::FORMID_AIRSHIP},
                  {82, AppData::FORMID_BATTLE},
                  {83, AppData::FORMID_BATTLE}};
    Toolbox tools(Toolbox::VILLAGE);
    for (auto [row, form] : kDoors) {
        CAPTURE(row);
        CHECK(tools.Use(row, KEY_SELECT) == form);
    }
    DebugForm menu;
    // This row throws on purpose, so it is called directly and not through the Toolbox.
    CHECK_THROWS_AS(Rows()[kErrorRow].act(menu, {.decide = true}), IntendedError);
}
