/*
 * Checks which names are accepted and how an input panel asks again until it has a usable text or
 * is cancelled. The host answers from a prepared list of inputs. Each list is run twice, once with
 * a Show that returns the answer and once with a Show that takes a callback and needs frames.
 */
#include "app/main_panel.h"

#include <doctest/doctest.h>

#include "app/fixture/screen.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("which names are valid") {
    struct {
        int language;
        std::string name;
        std::string problem;  // empty: the name is valid
    } cases[] = {
        {Language::ENGLISH, "Ada", ""},
        {Language::ENGLISH, "Zoë Müller", ""},
        {Language::ENGLISH, "  ", "Please enter: Name"},
        {Language::ENGLISH, "back\\slash", "Sorry, / | < > \\ can't be used here"},
        {Language::ENGLISH, "Ada 👑", "Sorry, letter 5 can't be used here"},
        {Language::ENGLISH, "Wilhelmina Wonderworth the Wise", "Please make it shorter"},
        {Language::JAPANESE, "にしん太郎", ""},
        {Language::JAPANESE, "とても長い名前の国王", "全角7文字以内にして下さい"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.name);
        Language::Set(c.language);
        // The limit of 14 counts narrow letters. A wide one counts as two, hence the 7 in the
        // Japanese message: にしん太郎 takes 10, while the name with ten wide letters takes 20.
        CHECK(MainPanel::Create("", "", 14)->Check(c.name).value_or("") == c.problem);
    }
}

TEST_CASE("the player is asked until the text is valid, or until he cancels") {
    Screen s;
    Language::Set(Language::ENGLISH);
    const std::string mark(1, MainPanel::END_MARK);
    struct {
        const char* what;
        std::vector<Host::InputResult> inputs;
        std::optional<std::string> answer;
        MainPanel::InputMode mode = MainPanel::KANA;
    } cases[] = {
        {"another name", {{true, "Ada"}}, "Ada" + mark},
        {"first none, then one that is too long",
         {{true, " "}, {true, std::string(99, 'w')}, {true, "Ada"}},
         "Ada" + mark},
        {"the same name, as it was", {{true, "Maude"}}, "Maude" + mark},
        {"back", {{false, "Ada"}}, std::nullopt},
        {"a number is trimmed and has no mark", {{true, " 12 "}}, "12", MainPanel::NUMBER},
        {"wide digits", {{true, "１２３４５６７８９０"}}, "1234567890", MainPanel::NUMBER},
        {"a number in groups", {{true, "12,345 678 901 234"}}, "12345678901234", MainPanel::NUMBER},
        {"wide letters in a code", {{true, "ａｂ１２　"}}, "ab12", MainPanel::ALPHA},
        {"a code in groups", {{true, "ab12 cd34 ef56"}}, "ab12cd34ef56", MainPanel::ALPHA},
    };
    for (const auto& c : cases) {
        CAPTURE(c.what);
        auto create = [&] { return MainPanel::Create("", "Maude" + mark, 14, c.mode); };
        s.host.inputs = c.inputs;
        CHECK(create()->Show() == c.answer);

        // The same without waiting
        s.host.inputs = c.inputs;
        // Neither empty nor the answer of a case, so a callback that was not called differs from a
        // cancelled input.
        std::optional<std::string> answer = "none yet";
        create()->Show([&](auto text) { answer = text; });
        CHECK(FepPanel::Current());
        // One frame for each input: a refused text is asked for again in the next frame, so a
        // blank, 99 letters and "Ada" need three.
        for (size_t i = 0; i < c.inputs.size(); i++) s.Frame();
        CHECK(answer == c.answer);
        CHECK_FALSE(FepPanel::Current());
    }
    // One each for a and the narrow ｱ, two for the wide ア.
    CHECK(FepPanel::GetStringLength("aｱア") == 4);
    CHECK(FepPanel::IsSimpleChara(U'ｱ'));
}
