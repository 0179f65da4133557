#include "app/keypad.h"

#include <doctest/doctest.h>

#include <functional>
#include <string>

using namespace morvo;

namespace {

// The answers of `question` in each update. `hands` has a letter for each update: p presses the
// key, q presses it without a pulse, r releases it, c clicks it, x presses another key, . does
// nothing.
std::string Ask(std::string_view hands, int key, const std::function<bool(Keypad&)>& question) {
    Keypad pad;
    std::string answers;
    for (char hand : hands) {
        if (hand == 'p' || hand == 'q') pad.Press(key, hand == 'p');
        if (hand == 'r') pad.Release(key);
        if (hand == 'c') pad.Click(key);
        if (hand == 'x') pad.Click(KEY_ASTERISK);
        pad.DecideKeyState();
        answers += question(pad) ? '1' : '0';
    }
    return answers;
}

}  // namespace

TEST_CASE("keys that are pressed, held, repeated and pressed twice") {
    auto isHeld = [](Keypad& pad) { return pad.CheckKeyState(KEY_UP); };
    CHECK(Ask("p..r.c.", KEY_UP, isHeld) == "1110010");

    auto isNew = [](Keypad& pad) { return pad.GetKeyPulse(KEY_UP); };
    CHECK(Ask("p..r.p", KEY_UP, isNew) == "100001");
    CHECK(Ask("q.r.p", KEY_UP, isNew) == "00001");
    CHECK(Ask("cc.c", KEY_UP, isNew) == "1001");

    auto repeats = [](Keypad& pad) { return pad.CheckKeyRepeat(KEY_UP, 3); };
    CHECK(Ask("p.....r.", KEY_UP, repeats) == "10011100");
    CHECK(Ask("p..x....", KEY_UP, repeats) == "10011001");  // another key interrupts it

    // The longest time that the keypad stores
    auto isLong = [](Keypad& pad) { return pad.CheckKeyRepeat(KEY_UP, 1000); };
    CHECK(Ask(std::string(100, 'p'), KEY_UP, isLong).find('1', 1) == 59);

    auto isDouble = [](Keypad& pad) { return pad.CheckKeyDouble(KEY_UP, 2); };
    CHECK(Ask("c.c", KEY_UP, isDouble) == "001");
    CHECK(Ask("c..c", KEY_UP, isDouble) == "0001");
    CHECK(Ask("c...c", KEY_UP, isDouble) == "00000");
    CHECK(Ask("x.c", KEY_UP, isDouble) == "000");
}

TEST_CASE("soft keys cannot be held, and a pulse can be consumed") {
    CHECK(Ask("p..", KEY_SOFT1, [](Keypad& p) { return p.CheckKeyState(KEY_SOFT1); }) == "100");
    CHECK(Ask("p..", KEY_SOFT3, [](Keypad& p) { return p.CheckKeyState(KEY_SOFT3); }) == "111");

    Keypad pad;
    pad.Press(KEY_0, true);
    pad.PressBack();
    CHECK_FALSE(pad.CheckKeyPulse(KEY_0));  // not before the next update
    pad.DecideKeyState();
    CHECK(pad.CheckKeyPulse(KEY_0));
    CHECK_FALSE(pad.CheckKeyPulse(KEY_0));
    CHECK(pad.CheckKeyState(KEY_0));
    CHECK(pad.CheckKeyPulse(KEY_BACK));
    CHECK_FALSE(pad.CheckKeyPulse(KEY_BACK));
    pad.ClickImmediate(KEY_POUND);
    CHECK(pad.CheckKeyPulse(KEY_POUND));
    pad.ClearKeyBuffer();
    pad.DecideKeyState();
    CHECK(pad.GetKeyState() == 0);
}
