#include "app/main_panel.h"

#include <doctest/doctest.h>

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
        {Language::ENGLISH, "Ada 👑", "Sorry, 👑 can't be used here"},
        {Language::ENGLISH, "Wilhelmina Wonderworth the Wise", "Please make it shorter"},
        {Language::JAPANESE, "にしん太郎", ""},
        {Language::JAPANESE, "とても長い名前の国王", "全角7文字以内にして下さい"},
    };
    for (const auto& c : cases) {
        CAPTURE(c.name);
        Language::Set(c.language);
        CHECK(MainPanel::Create("", "", 14)->Check(c.name).value_or("") == c.problem);
    }
}
