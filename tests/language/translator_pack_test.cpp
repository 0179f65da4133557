/*
 * Checks the way of a language pack: templates with numbered texts become a CSV file for
 * translators, and a loaded CSV file changes the texts and tables of the game. The small tests
 * write their own templates into a temporary folder, while the one with a whole pack reads the
 * real content. Folders, pack, locale and debug settings are shared by the whole program, so the
 * tests put back Japanese or the usual settings at their end.
 */
#include "language/translator_pack.h"

#include <doctest/doctest.h>

#include <cstdlib>
#include <fstream>

#include "base/compat_plugin.h"
#include "base/config.h"
#include "base/errors.h"
#include "base/log.h"
#include "base/text.h"
#include "expected_errors.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "io/storage.h"
#include "language/language.h"
#include "language/language_choice.h"
#include "language/language_pack.h"
#include "language/pack_template.h"
#include "temporary_folder.h"

using namespace morvo;

namespace {

std::string ToText(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

// The content of a program with these texts.
struct Program {
    // Storage and content use the same folder. The built-in English is chosen last, so a test
    // begins without a pack loaded by an earlier one.
    Program(std::string_view english, std::string_view japanese) {
        Storage::Setup(folder.Path());
        AssetReader::SetFolder(folder.Path());
        Write("language_pack_template_en.txt", ToBytes(english));
        Write("language_pack_template_ja.txt", ToBytes(japanese));
        Write("language_pack_format.txt", ToBytes("text,10,9"));
        Language::SetLanguagePack("*English");
    }
    // Files ending in .dat are encoded first, the others are written as they are. The stream is a
    // temporary object, so the file is closed and complete when the method returns.
    void Write(const char* name, Bytes bytes) {
        if (std::string_view(name).ends_with(".dat")) Encrypter::Encode(bytes);
        std::ofstream(folder.Path() / name, std::ios::binary) << ToText(bytes);
    }
    TemporaryFolder folder;
};

}  // namespace

TEST_CASE("a name is divided into its text and the number at its end") {
    // The sign belongs to the number. Digits in the middle, as in "Lv3a", are not divided off, and
    // a name of digits only has an empty text. Both parts together must give the source again.
    for (auto [source, text, footer] :
         std::initializer_list<std::array<const char*, 3>>{{"剣+1", "剣", "+1"},
                                                           {"HP-5", "HP", "-5"},
                                                           {"レベルⅢ", "レベル", "Ⅲ"},
                                                           {"Lv3a", "Lv3a", ""},
                                                           {"100", "", "100"}}) {
        NameElement name(7, source);
        CHECK(name.Text == text);
        CHECK(name.Footer == footer);
        CHECK(name.ToString() == source);
    }
}

TEST_CASE("a pack for translators contains the texts of the game") {
    // The columns are number, file, position and text. A line without a number continues the text
    // above it; in the game's file below, "and more" is the next cell.
    constexpr const char* kTexts =
        "1,text,0-0,Sword+1\n2,text,0-1,Sword+12\n3,text,0-2,A \"sword\"\n,,,and more\n"
        "4,text,1-0,Shield\n5,text,1-1,Shield\n6,text,1-2,<po=r><po=c>Bow</po></po>\n"
        "7,text,1-3,10\n8,text,1-4,<po=c></po>\n9,lib.language,0-0,Go on";
    Program program(kTexts, kTexts);
    // The two lists are joined by number: the text of the first is the key, that of the second the
    // translation. Number 5 is missing in the second list and is left out.
    Language::Library library = Language::ReadLibrary(
        std::vector<Bytes>{ToBytes("4,\"Go on\"\r\n5,Stop\n"), ToBytes("4,\"Continue\"")});
    CHECK(library == Language::Library{{"Go on", "Continue"}});
    CHECK_THROWS_AS(Language::ReadLibrary(std::array{ToBytes("4")}), FormatException);

    auto made = Language::MakeLangPackTemplate(false, 5, false, library);
    CHECK(made.file == "Ostrel.csv");
    CHECK(made.copyData.empty());
    // Text 2 is derived from text 1: MID cuts the two characters "+1" from "Sword+1", and '+12' is
    // added. Text 5 repeats text 4 and only refers to it. Tags around a whole text are removed, so
    // text 6 is "Bow" and text 8, which is then empty, is missing. Text 9 takes its translation
    // from the library.
    CHECK(made.orgData ==
          "\"@title\",\"English\"\n\"@language\",\"en-US\"\n\"@scale\",\"auto\"\n"
          "\"@appli\",\"25 - Do not change\"\n\"@version\",\"0.05 - Do not change\"\n"
          "\"@author\",\"Your Name\"\n\"#00001\",\"Sword+1\"\n"
          "\"#00002\",\"=MID(#00001,1,-2)&'+12'\"\n\"#00003\",\"A \"\"sword\"\"\"\n,\"and more\"\n"
          "\"#00004\",\"Shield\"\n\"#00005\",\"=#00004\"\n\"#00006\",\"Bow\"\n\"#00007\",\"10\"\n"
          "\"#00009\",\"Continue\"");
    CHECK(Language::MakeLangPackTemplate(true, 5).file == "Ostrel_ja.csv");

    // If it is loaded without changes, the texts of the game stay the same.
    Bytes file = ToBytes(
        "Sword+1\tSword+12\tA \"sword\"\tand more\nShield\tShield\t<po=r><po=c>Bow</po></po>\t10");
    REQUIRE(Language::SetLanguagePack("https://court.example/a.csv", ToBytes(made.orgData)));
    std::string same = ToText(Language::ConvertLanguagePack("text.txt", file));
    // The pack contains only "Bow", but the tags around it must still be in the converted cell.
    CHECK(same.starts_with("Sword+1\tSword+12\tA \"sword\"\tand more\nShield\tShield\t<po=r>"));

    // In debug mode, the new pack contains the translations of the loaded pack.
    Config::DEBUG = true;
    // The number does not need leading zeros: #3 is the text #00003.
    Bytes french = ToBytes("@title,Français\n@language,fr-FR\n@appli,25\n#3,Une épée\n,et plus");
    REQUIRE(Language::SetLanguagePack("https://court.example/b.csv", french));
    made = Language::MakeLangPackTemplate(false, 5);
    Config::DEBUG = false;
    CHECK(made.file == "Ostrel_fr_FR.csv");
    CHECK(made.orgData.find("\"#00003\",\"Une épée\"\n,\"et plus\"\n\"#00004\"") !=
          std::string::npos);
    Language::SetLanguagePack("*Japanese");
}

TEST_CASE("a pack for translators contains translations from another program") {
    Program program("", "1,text,0-0,剣\n2,text,0-1,剣+1\n3,text,0-2,盾\n4,text,0-3,弓");
    // This program has other numbers for the same texts: 剣 is 5 here and 1 above, so translations
    // have to be matched by text and not by number.
    std::string other = "5,text,0-0,剣\n6,text,0-1,盾\n7,item,0-2,弓";
    program.Write(
        "language.dat",
        PackArchive({{"inn/inn_fr.csv", ToBytes("@title,Français\n@language,fr\n@author,Odo\n"
                                                "#5,Épée\n#6,=#5\n#7,Arc")},
                     {"inn/inn_de.csv", ToBytes("@language,de\n#5,Schwert")},
                     {"inn/language_pack_template_ja.txt", ToBytes(other)}}));
    CompatPlugin::Init("fr-CA", "UTC");
    // Static, because the sink below captures nothing and could not use a local variable.
    static std::string written;
    written.clear();
    Config::PRINT = true;
    Log::SetSink([](const std::string& line) { written += line + "|"; });
    auto made = Language::MakeLangPackTemplate(true, 100, true);
    // Without this, later log lines would still go into the string.
    Log::SetSink([](const std::string& line) { std::fprintf(stderr, "%s\n", line.c_str()); });
    Config::PRINT = false;
    // The four texts have 1 + 3 + 1 + 1 = 6 characters. Only 盾 and 弓 are left to translate, so 2
    // remain, and -4 of 6 is -66 percent.
    CHECK(written == "言語パックの最適化:6 => 2 文字 (-66%)|OUTPUT_NAME    file[Ostrel_fr.csv]|");
    CHECK(made.file == "Ostrel_fr.csv");
    CHECK(made.orgData.starts_with("\"@title\",\"Français\"\n\"@language\",\"fr\"\n"));
    CHECK(made.orgData.ends_with("\"@author\",\"Odo\"\n\"#00003\",\"盾\"\n\"#00004\",\"弓\""));
    // 剣 has no number at its end, so MID cuts 0 characters before '+1' is added.
    CHECK(made.copyData.ends_with(
        "\"@author\",\"Odo\"\n\"#00001\",\"Épée\"\n\"#00002\",\"=MID(#00001,1,-0)&'+1'\""));
    CHECK(Language::MakeLangPackTemplate(true, 100).copyData.empty());
    CompatPlugin::Init("de-DE", "UTC");
    CHECK(Language::MakeLangPackTemplate(true, 100, true).file == "Ostrel_de.csv");
    CompatPlugin::Init("ja-JP", "Asia/Tokyo");
}

TEST_CASE("a pack that causes an error in a table changes nothing") {
    Program program("1,text,0-1,Hello", "1,text,0-1,海");
    static int readings;
    static bool refuses;
    readings = 0, refuses = false;
    Language::RegistTranslateTable([] {
        readings++;
        // Refuses only once, because the table is read again when the earlier pack is restored.
        // That reading must succeed.
        if (std::exchange(refuses, false)) throw FormatException("a cell too many");
        // The translation is the code of the current language, so LT shows for which pack the
        // table was last filled.
        Language::SetTextTable({{"海", Language::GetLanguageCode()}});
    });
    auto set = [](const char* code) {
        return Language::SetLanguagePack(code,
                                         ToBytes(fmt::format("@language,{}\n@appli,25", code)));
    };
    REQUIRE(set("fr"));
    CHECK(Language::LT("海") == "fr");
    refuses = true;
    {
        // The error is caught and logged, which would otherwise fail the test.
        ExpectedErrors errors;
        CHECK_FALSE(set("de"));
        CHECK(errors.Count() == 1);
    }
    CHECK(Language::LT("海") == "fr");
    CHECK(Language::GetLanguagePackFile() == "fr");
    // One reading for "fr", one for "de" that failed, and one to restore "fr".
    CHECK(readings == 3);
    CHECK(Language::SetLanguagePack(""));  // the texts of the program in its last language
    CHECK(Language::LT("海") == "en-US");
    // Otherwise the function would also run for the packs of later tests.
    Language::RegistTranslateTable(nullptr);
    Language::SetLanguagePack("*Japanese");
}

TEST_CASE("a translated pack gives the game another language") {
    TemporaryFolder folder;
    Storage::Setup(folder.Path());
    // The variable CONTENT_DIR must name the folder with the real content.
    AssetReader::SetFolder(std::getenv("CONTENT_DIR"));
    auto read = [](const char* name) { return ToText(AssetReader::GetData(name).value()); };
    Language::Init();
    Language::SetLanguagePack("*English");
    std::string pack = Language::MakeLangPackTemplate(false, 164).orgData;
    auto load = [&] {
        return Language::SetLanguagePack("https://court.example/pack.csv", ToBytes(pack));
    };
    // Opens the archive anew each time, so the result belongs to the pack that is loaded at that
    // moment.
    auto table = [](const char* file) {
        return ToText(JarInflater(AssetReader::GetData("xls.dat").value()).GetData(file).value());
    };
    std::string items = table("item.txt");
    REQUIRE(load());
    CHECK(table("item.txt") == items);  // still in English

    auto lines = ReadTemplate(read("language_pack_template_ja.txt"));
    // Looks up the number by the Japanese text, then replaces everything after the comma in the
    // pack's line with that number. With null as text, the first line of the file is taken.
    // Returns the Japanese text, with which LT can be asked later.
    auto translate = [&](const char* file, const char* text, const char* translation) {
        auto line = std::ranges::find_if(lines, [&](const TemplateLine& line) {
            return line.file == file && (!text || line.text == text);
        });
        REQUIRE(line != lines.end());
        size_t at = pack.find(fmt::format("\n\"#{:05}\",", *line->id));
        REQUIRE(at != pack.npos);
        at = pack.find(',', at) + 1;
        // In the last line there is no line break; then find returns npos and the rest of the pack
        // is replaced.
        pack.replace(at, pack.find('\n', at) - at, translation);
        return line->text;
    };
    translate("lib.language", "続きから", "Poursuivre");
    translate("lib.language", "セーブ", "Sauver");  // used as a text and as a label
    std::string text = translate("text", nullptr, "Bonjour");
    translate("item", nullptr, "Hareng");
    REQUIRE(load());
    CHECK(Language::LT("続きから") == "Poursuivre");
    CHECK(Language::TranslateSoftLabel("セーブ") == "Sauver");
    CHECK(Language::LT(text) == "Bonjour");
    // The tabs on both sides show that the translation fills a whole cell.
    CHECK(table("item.txt").find("\tHareng\t") != std::string::npos);

    Language::LoadLanguagePack({});
    CHECK(Language::GetLoadedPack() == nullptr);
    CHECK(Language::LT("続きから") != "Poursuivre");
    Language::LoadLanguagePack(ToBytes(pack));
    CHECK(Language::LT("続きから") == "Poursuivre");
    // Unlike SetLanguagePack, which returns false, this throws. The loaded pack stays in use.
    CHECK_THROWS(Language::LoadLanguagePack(ToBytes("@appli,another game")));
    CHECK(Language::LT("続きから") == "Poursuivre");
    Language::SetLanguagePack("*Japanese");
}

TEST_CASE("the texts of a pack are found by their numbers") {
    using Records = std::map<int, std::vector<std::string>>;
    // A repeated number adds to its list, and a line without a number belongs to the last valid
    // one. So ",b" after "#x" goes to number 1, and ",lost" before the first number is dropped.
    struct {
        const char* pack;
        Records records;
    } cases[] = {
        {"@title,English\n#3,a\n#3,b", {{3, {"a", "b"}}}},
        {",lost\n\"#00007\",\"a, b\"\r\n,c\n", {{7, {"a, b", "c"}}}},
        {"#1,a\n#x,no number\n,b", {{1, {"a", "b"}}}},
    };
    for (const auto& [pack, records] : cases) {
        CAPTURE(pack);
        CHECK(Language::ReadLangPackRecords(pack) == records);
    }
    // A negative number is an error, while "#x" is only skipped.
    CHECK_THROWS(Language::ReadLangPackRecords("#-1,a"));
}
