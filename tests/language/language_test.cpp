/*
 * Checks how Japanese source texts become English ones: placeholders, near matches, the table of
 * the game before that of the library, and the memory that found translations take. The chosen
 * language, the text table and the player's texts are shared by the whole program, so the tests
 * set the language before they look anything up. The last test counts allocated blocks with its
 * own operators new and delete, which replace the global ones.
 */
#include "language/language.h"

#include <doctest/doctest.h>

#include <atomic>
#include <cstdlib>
#include <new>
#include <string>

#include "base/compat_plugin.h"
#include "language/language_choice.h"

using namespace morvo;

namespace {

// The values in arg are separated by tabs: "3\t20" puts 3 in place of <0> and 20 in place of <1>.
// A placeholder without a value stays, so "4" alone gives "Mn 4 Wk <1>".
struct Case {
    int language;
    const char* text;
    const char* arg;
    const char* expected;
};

const Case cases[] = {
    {Language::JAPANESE, "続きから", "", "続きから"},
    {Language::ENGLISH, "続きから", "", "Continue"},
    {Language::ENGLISH, "nobody knows this", "", "nobody knows this"},
    {Language::ENGLISH, "", "", ""},
    // Placeholders for numbers, names and other texts, and one that contains itself.
    {Language::ENGLISH, "ﾌﾟﾚｲ <0>時間<1>分", "3\t20", "Play time: 3 hr 20 min"},
    {Language::JAPANESE, "<0>月 <1>週", "4\t2", "4月 2週"},
    {Language::ENGLISH, "『<0>』を撤去", "春", "\"Spring\" removed"},
    {Language::ENGLISH, "<0>個", "<0>", "<0>"},
    {Language::ENGLISH, "<0>月 <1>週", "4", "Mn 4 Wk <1>"},
    // Texts with small differences from the table.
    {Language::ENGLISH, "通信を許可し電波状況\nを確認して下さい", "",
     "Please allow network access<br>and check your signal"},
    {Language::ENGLISH, "続きから</co>", "", "Continue</co>"},
    {Language::ENGLISH, "<po=c>続きから", "", "<po=c>Continue"},
    {Language::ENGLISH, "春\t夏", "", "Spring\tSummer"},
    {Language::ENGLISH, "<co=0070FF>チケット<0>枚</co><br>入手できました。", "2",
     "<co=0070FF>2 tickets</co><br>are yours."},
    {Language::ENGLISH, "\b続きから", "", "続きから"},  // marked as not to be translated
    {Language::ENGLISH, "円", "", "¥"},
    // Labels of buttons are searched after the texts.
    {Language::ENGLISH, "戻る", "", "Back"},
    {Language::ENGLISH, "確認", "", "Message"},
};

}  // namespace

TEST_CASE("texts in both languages") {
    for (const Case& c : cases) {
        CAPTURE(c.text);
        Language::Set(c.language);
        CHECK(Language::LT(c.text, c.arg) == c.expected);
    }
    Language::Set(Language::ENGLISH);
    // The same word has two translations: LT finds "Message" among the texts, but a soft label is
    // "Check".
    CHECK(Language::TranslateSoftLabel("確認") == "Check");
    CHECK(Language::LT("<0>月", 12) == "Mn 12");
    CHECK(Language::LT("<0>年<1>月<2>週", 1, 2, 3) == "Yr 1 Mn 2 Wk 3");
    CHECK(Language::LT("<0>年<1>月<2>週", 1, 23, 4) == "Yr 1 Mn 23 Wk 4");
    CHECK(Language::LT("<0>年<1>月<2>週", 12, 3, 4) == "Yr 12 Mn 3 Wk 4");
    // A player's name is not changed, even if it contains "<1>" or a tab.
    CHECK(Language::LT("<0> → <1>", "<1>", "a\tb") == "<1> → a\tb");
}

TEST_CASE("texts of the game are used before those of the library, and invalid lines are ignored") {
    Language::Set(Language::ENGLISH);
    // A line without a tab gives no row. The characters \n in a cell become a line break. The
    // colour 60,100,200 is 3C64C8 in hexadecimal, so both spellings find the same row.
    Language::SetTextTable(
        Language::ReadRows("続きから\tOnwards\nno row\n\n<co=60,100,200>海\tSea\\nside", true));
    CHECK(Language::LT("続きから") == "Onwards");
    CHECK(Language::LT("<co=3C64C8>海") == "Sea\nside");
    CHECK(Language::LT("<co=60,100,200>海</co>") == "Sea\nside");
    Language::ClearTextTable();
    CHECK(Language::LT("続きから") == "Continue");
}

TEST_CASE("the language is chosen by the locale of the device") {
    // The region counts too: "ja" alone is Japanese, but "ja-US" is English.
    for (auto [locale, language, folder] :
         {std::tuple("ja-JP", Language::JAPANESE, "Japanese.lproj"),
          {"ja", Language::JAPANESE, "Japanese.lproj"},
          {"ja-US", Language::ENGLISH, "English.lproj"},
          {"fr-FR", Language::ENGLISH, "English.lproj"}}) {
        CHECK(Language::Get(JLocale::Parse(locale)) == language);
        CHECK(Language::GetFolder(language) == folder);
    }
    CHECK_THROWS(Language::GetFolder(2));
}

TEST_CASE("Japanese letters in English texts count as untranslated, unless the player typed them") {
    Language::Set(Language::ENGLISH);
    CHECK(Language::IsForeign("To 港"));
    CHECK(Language::IsForeign("ｱ"));
    CHECK_FALSE(Language::IsForeign("Über 3 → “pies”"));
    // Parts of a typed text are accepted too, so 港 passes, but と was not typed and still counts as
    // foreign.
    Language::AddPlayerText("港町");
    CHECK_FALSE(Language::IsForeign("To 港"));
    CHECK(Language::IsForeign("To 港と町"));
    Language::Set(Language::JAPANESE);
    CHECK_FALSE(Language::IsForeign("海"));
}

#ifndef __SANITIZE_ADDRESS__  // the sanitizer has its own operators

namespace {
std::atomic<int> pieces;  // number of allocated blocks
}

void* operator new(size_t size) {
    pieces++;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
// Deleting null is allowed and must not change the count.
void operator delete(void* memory) noexcept {
    if (memory) pieces--;
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept { operator delete(memory); }

TEST_CASE("translations that are no longer used are removed from memory") {
    constexpr int kTexts = 1000;
    Language::Set(Language::ENGLISH);
    auto found = Language::Find("続きから");
    // Counted after the first search, so the block for this text is already included.
    int before = pieces;
    for (int i = 0; i < kTexts; i++) Language::Find(std::to_string(i));
    CHECK(pieces >= before + kTexts);
    for (int i = 0; i < 100; i++) {
        Language::Update();
        // Searching in each round keeps this text in use. Its address must stay the same, because
        // callers hold a view of it.
        CHECK(Language::Find("続きから").data() == found.data());
    }
    CHECK(pieces <= before + 1);  // the larger table stays
}

#endif
