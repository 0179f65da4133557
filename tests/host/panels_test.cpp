/*
 * Checks the text side of panels without a window: events go straight into a panel or a
 * TextEditor, and the resulting text, answer or line breaks are compared. While an input method is
 * composing, Return and Backspace neither close the panel nor change its text; the Text event ends
 * that state.
 */
#include "host/panels.h"

#include <doctest/doctest.h>

#include "host/panel_painter.h"

using namespace morvo;

static Event Press(Key key, bool shift = false, bool control = false) {
    return {.kind = Event::KeyDown, .key = key, .shift = shift, .control = control};
}

TEST_CASE("an input method receives all keys until its text is complete") {
    auto panel = MakeTextPanel("Name", "Tarn", false, {{Host::YES, "OK"}, {Host::CANCEL, "No"}});
    panel->Handle({.kind = Event::Composition, .text = "にし"});
    panel->Handle(Press(Key::Return));
    panel->Handle(Press(Key::Backspace));
    CHECK(!panel->IsDone());
    CHECK(panel->Editor()->Text() == "Tarn");
    panel->Handle({.kind = Event::Text, .text = "西"});  // replaces the selected text
    panel->Handle(Press(Key::Return));
    CHECK(panel->IsDone());
    CHECK(panel->Answer() == Host::YES);
    CHECK(panel->Editor()->Text() == "西");
}

TEST_CASE("keys edit a line of text") {
    struct {
        std::vector<Event> keys;
        const char* text;
    } cases[] = {
        {{Press(Key::Backspace)}, "blue にしん villag"},
        {{Press(Key::Left), Press(Key::Delete)}, "blue にしん villag"},
        {{Press(Key::Home), Press(Key::Delete)}, "lue にしん village"},
        {{Press(Key::Backspace, false, true)}, "blue にしん "},
        {{Press(Key::Left, true, true), Press(Key::Left, true, true), Press(Key::Delete)}, "blue "},
        {{Press(Key::A, false, true), {.kind = Event::Text, .text = "a\nb\tc"}}, "abc"},
        {{Press(Key::Left, true, true), Press(Key::Backspace)}, "blue にしん "},
        {{Press(Key::Home), Press(Key::Left), Press(Key::Backspace)}, "blue にしん village"},
        {{Press(Key::A, false, true), Press(Key::Left), {.kind = Event::Text, .text = "x"}},
         "xblue にしん village"},
    };
    for (const auto& c : cases) {
        // The cursor starts at the end of the text, so Backspace removes the last e. Control moves
        // or deletes by word and shift selects: two selected words are deleted at once and leave
        // "blue ".
        TextEditor editor("blue にしん village", false);
        // The cast makes both branches void, which the conditional operator needs here.
        for (const Event& event : c.keys)
            event.kind == Event::Text ? editor.Insert(event.text) : (void)editor.HandleKey(event);
        CHECK(editor.Text() == c.text);
    }
}

TEST_CASE("lines of a panel end after blanks, and anywhere in Japanese") {
    struct {
        // widest is a sample text whose width is the limit, so the table needs no pixel counts.
        const char *text, *widest, *lines;
    } cases[] = {
        {"Sell the herring today", "Sell the", "Sell the |herring |today"},
        {"Sell the herring", "Sell the herring", "Sell the herring"},
        {"herring", "her", "her|rin|g"},
        {"Yes\n\nor no", "Yes or no", "Yes\n|\n|or no"},
        {"にしんのパイ", "にし", "にし|んの|パイ"},
        {"", "x", ""},
    };
    for (const auto& c : cases) {
        CAPTURE(c.text);
        std::string lines;
        // A blank at the end doesn't count against the width: "Sell the " fits where only "Sell
        // the" has room. A word wider than the line is cut, as in her|rin|g, and a newline stays
        // at the end of its line.
        for (std::string_view line : WrapPanelText(c.text, PanelTextWidth(c.widest)))
            lines += (lines.empty() ? "" : "|") + std::string(line);
        CHECK(lines == c.lines);
    }
}
