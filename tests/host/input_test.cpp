/*
 * Feeds events to an InputState and checks what it shows frame by frame. Events are added first,
 * then NextFrame makes them visible; a press and its release never fall into the same frame, so
 * the game cannot miss a short one.
 */
#include <doctest/doctest.h>

#include "host/input.h"

using namespace morvo;

// The state of the first touch in each frame: b began, m moved, s stays, e ended, . none.
static std::string Frames(const std::vector<std::vector<Event>>& frames, int count) {
    InputState input;
    std::string seen;
    for (size_t i = 0; i < size_t(count); i++) {
        // Frames after the end of the list get no new events, which shows how waiting ones are
        // worked off.
        if (i < frames.size())
            for (const Event& event : frames[i]) input.Add(event);
        input.NextFrame(0.05f);
        // The phase is used as an index, so the letters must stand in the order of its values.
        seen += input.Touches().empty() ? '.' : "bmsec"[int(input.Touches()[0].phase)];
    }
    return seen;
}

TEST_CASE("even a very short touch is reported in two frames") {
    Event down{.kind = Event::FingerDown, .x = 5, .y = 5}, up{.kind = Event::FingerUp, .x = 5};
    Event move{.kind = Event::FingerMove, .x = 9, .y = 5};
    CHECK(Frames({{down}, {}, {move}, {up}}, 6) == "bsme..");
    CHECK(Frames({{down, up}}, 4) == "be..");
    CHECK(Frames({{down, up, down, up}}, 6) == "bebe..");
    // Moves between a press and a release in one frame take no frame of their own.
    CHECK(Frames({{down, move, move, up}}, 4) == "be..");
}

TEST_CASE("a key that is pressed and released between two frames counts as held for one frame") {
    InputState input;
    input.Add({.kind = Event::KeyDown, .key = Key::Return});
    input.Add({.kind = Event::KeyUp, .key = Key::Return});
    input.Add({.kind = Event::MouseDown, .x = 7, .button = 1});
    input.Add({.kind = Event::MouseUp, .x = 8, .button = 1});
    input.NextFrame(0.05f);
    CHECK(input.IsHeld(Key::Return));
    input.NextFrame(0.05f);
    CHECK(!input.IsHeld(Key::Return));
    // The mouse events came after those of the key, and the button is still down one frame later
    // than the key.
    CHECK(input.GetMouse().left);
    input.NextFrame(0.05f);
    CHECK(!input.GetMouse().left);
    CHECK(input.GetMouse().x == 8);
}
