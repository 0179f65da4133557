/*
 * Takes the same samples in each mode of the profiler and compares the rows. ChangePattern moves
 * from off through each mode and its stopped state back to off, while the setters choose a state
 * directly. The state is global, so the test ends with the profiler off.
 */
#include "base/profiler.h"

#include <doctest/doctest.h>

using namespace morvo;

// "Frame 0 x2, Draw 1 x1": each row with its depth and the number of calls in a frame
static std::string Measure() {
    for (int frame = 0; frame < 2; frame++) {
        Profiler::FrameUpdate();
        for (int i = 0; i < 2; i++) {
            auto outer = Profiler::BeginSample("Frame");
            // The returned object ends its sample when it is destroyed: inner right after this
            // statement, outer at the end of the turn. So Draw lies inside Frame.
            if (i == 0) auto inner = Profiler::BeginSample("Draw");
        }
        // One call in two frames is less than one per frame, and no row is expected for it.
        if (frame == 0) auto once = Profiler::BeginSample("Once");
    }
    Profiler::SecondUpdate();
    std::string rows = Profiler::Title() + ":";
    for (const Profiler::Row& row : Profiler::Logs())
        rows += " " + row.name + std::to_string(row.rank) + "x" + std::to_string(row.calls);
    return rows;
}

TEST_CASE("the profiler measures in each mode, and then its rows can be read") {
    CHECK(Measure() == "OFF:");
    for (const char* shown :
         {"Normal: Frame0x2 Draw1x1", "Unit: Frame0x2 Draw1x1", "Flat: Frame0x2 Draw0x1"}) {
        Profiler::ChangePattern();
        std::string rows = Measure();
        CHECK(rows == shown);
        // While stopped, new samples must leave the rows as they were.
        Profiler::ChangePattern();
        size_t mode = rows.find(':');
        CHECK(Measure() == rows.substr(0, mode) + " [stop]" + rows.substr(mode));
    }
    Profiler::ChangePattern();
    CHECK(Measure() == "OFF:");

    Profiler::SetMode(Profiler::Flat);
    Profiler::SetEnabled(true);
    Profiler::SetVisible(true);
    CHECK(Measure() == "Flat: Frame0x2 Draw0x1");
    Profiler::SetEnabled(false);
    Profiler::SetVisible(false);
    Profiler::SetMode(Profiler::Normal);
    CHECK(Measure() == "OFF:");
}
