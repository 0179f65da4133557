/*
 * Checks how language packs are read and applied, from single lines up to the choice of a language
 * at the start. The first tests build a LanguagePack from texts: the pack itself and two
 * templates, English and Japanese, that tie each number to places in the files of the game. Others
 * cover formulas between translations and the settings of languages. The last test calls
 * Language::Init again and again with a host of its own and real files. Its steps depend on the
 * files, preferences and choices left by earlier ones, so their order matters.
 */
#include "language/language_pack.h"

#include <doctest/doctest.h>

#include <fstream>

#include "base/config.h"
#include "base/errors.h"
#include "base/string_ex.h"
#include "base/text.h"
#include "base/url.h"
#include "expected_errors.h"
#include "host/host.h"
#include "host/preferences.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "io/storage.h"
#include "language/language.h"
#include "language/language_choice.h"
#include "language/language_config.h"
#include "language/pack_formulas.h"

using namespace morvo;

namespace {

// Each line has a number, a file, places and a text. A place is a row and a column, both counted
// from 0, and "&" joins several places with the same text. A line that begins with commas adds the
// next cell to the text above it.
constexpr const char* kEnglish =
    "1,text,0-1,Hello\n2,text,1-1&2-1,Good day\n,,,and good night\n3,lib.language,0-0,Continue";
constexpr const char* kJapanese =
    "1,text,0-1,こんにちは\n2,text,1-1&2-1,いい日\n,,,おやすみ\n3,lib.language,0-0,続きから";
// Lines with @ describe the pack, lines with # translate a number, and a line that starts with a
// comma continues in the next cell. Number 99 is in neither template and must do no harm.
constexpr const char* kFrench =
    "@title,Français\n@language,fr-fr\n@appli,25\n\n#1,Bonjour\n#2,\"Bonne \"\"journée\"\"\"\n"
    ",et bonne nuit\n#3,Continuer\n#99,Perdu";

std::string ToText(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

// A device whose language, preferences and answers the test can set. Without preferences it
// returns null, so no choice can be kept.
class Machine : public Host {
  public:
    std::string locale;
    std::optional<Preferences> preferences;
    std::string Locale() override { return locale; }
    Preferences* GetPreferences() override { return preferences ? &*preferences : nullptr; }
    int answer = OK, questions = 0;
    int Dialog(int type, const std::string&, const std::string&,
               const std::vector<std::string>&) override {
        // Only questions with yes or no are counted, but every dialog gets the same answer.
        if (type == DIALOG_YESNO) questions++;
        return answer;
    }
};

}  // namespace

TEST_CASE("a language pack translates the files of the game, also texts with several cells") {
    LanguagePack pack(kFrench, kEnglish, kJapanese);
    CHECK(pack.code == "fr-FR");
    // The folders go from the country to the language alone.
    CHECK(pack.folders == std::vector<std::string>{"fr-FR", "fr"});
    Bytes file = ToBytes("a\tHello\nb\tGood day\tand good night\tz\nc\tGood day\tand good night");
    // Neither the folder nor the case of the file name matters. Cells beyond the translated ones,
    // such as "z", stay as they are, and doubled quotes in the pack become single ones.
    CHECK(
        ToText(pack.Convert("texts/Text.txt", file)) ==
        "a\tBonjour\nb\tBonne \"journée\"\tet bonne nuit\tz\nc\tBonne \"journée\"\tet bonne nuit");
    CHECK(pack.Convert("other.txt", file) == file);
    CHECK(ToText(pack.Convert("text.txt", ToBytes("\x8a\x43\tHello"))) ==
          "海\tBonjour");  // Shift_JIS
    // Texts of the program itself are found by their Japanese wording.
    CHECK(*pack.programTexts.Find("続きから") == "Continuer");
    CHECK_THROWS(LanguagePack("@appli,7\n#1,Bonjour", kEnglish, kJapanese));
    CHECK_THROWS(LanguagePack(kFrench, "x,text,0-1,Hello", kJapanese));
}

TEST_CASE("a language pack can be saved by a spreadsheet program, which marks the encoding") {
    // The first character becomes the mark of each encoding. In UTF-32LE this is FF FE 00 00,
    // which begins like the FF FE of UTF-16LE, so the longer mark has to be tested first.
    std::string text = std::string("\uFEFF@version,1.64 - Do not change\n") + kFrench;
    for (const char* encoding : {"UTF-8", "UTF-16LE", "UTF-16BE", "UTF-32LE", "UTF-32BE"}) {
        CAPTURE(encoding);
        Bytes file = StringEx::GetBytes(text, encoding);
        auto info = Language::GetLanguagePackInfo(AsText(file));
        // Only the part before the first blank counts as the version.
        CHECK(info.Version == "1.64");
        CHECK(info.Title == "Français");
        LanguagePack pack(AsText(file), kEnglish, kJapanese);
        CHECK(pack.title == "Français");
        CHECK(ToText(pack.Convert("text.txt", ToBytes("\tHello"))) == "\tBonjour");
    }
}

TEST_CASE("a translation has the tags of the original, and smaller letters if it is longer") {
    constexpr const char* kPlaced =
        "1,text,0-0,<po=c>Hello</po>\n2,text,0-1,Bye\n3,text,0-2,<po=r>Yo";
    // Translates one row of three cells. A letter that is still there in the result shows that its
    // cell was not translated.
    auto convert = [&](std::string_view lines) {
        LanguagePack pack("@appli,25\n" + std::string(lines), kPlaced, kPlaced);
        return ToText(pack.Convert("text.txt", ToBytes("a\tb\tc")));
    };
    // The translation has no tags and gets those of the original around it. In the next case it
    // has too many and is reduced to one pair.
    CHECK(convert("#1,Salut\n#2,Adieu") == "<po=c>Salut</po>\tAdieu\tc");
    CHECK(convert("#1,<po=c><po=c>Salut") == "<po=c>Salut</po>\tb\tc");
    CHECK(convert("#2, a \"\"quote\"\" ") == "a\t a \"quote\" \tc");  // with its blanks
    CHECK(convert("#2,\" a \"\"\"\"\"") == "a\t a \"\tc");
    // The reference takes over the text but not the tags: number 3 keeps its own <po=r>, without
    // an end tag, as in its original.
    CHECK(convert("#1,Salut\n#3,=#1") == "<po=c>Salut</po>\tb\t<po=r>Salut");
    CHECK(convert("#1,Salut\n#3,=#2") == "<po=c>Salut</po>\tb\tc");  // 2 is not translated

    std::string original(60, 'a');
    std::string texts = "1,text,0-0," + original;
    // Returns the size of letters in percent for an original of 60 letters and a translation of
    // the given length.
    auto scale = [&](const std::string& head, size_t length) {
        std::string pack = "@appli,25\n" + head + "\n#1," + std::string(length, 'a');
        return LanguagePack(pack, texts, texts).scale;
    };
    CHECK(scale("", 60) == 100);
    CHECK(scale("", 62) == 100);  // only a little longer
    // 60 of 80 letters is 75 percent. For Thai the same lengths give a smaller value.
    CHECK(scale("@scale,AUTO", 80) == 75);
    CHECK(scale("@language,th", 80) == 63);
    // A fixed percentage applies whatever the lengths are, while 0 or a word that is no number
    // falls back to 100.
    CHECK(scale("@scale,80%", 60) == 80);
    CHECK(scale("@scale,0", 60) == 100);
    CHECK(scale("@scale,abc", 60) == 100);
}

TEST_CASE("translations can use other translations and parts of them") {
    std::map<int, PackTexts> records;
    // Returns null for an unknown number, which is how a formula learns that a translation is
    // missing.
    auto find = [&](int id) { return records.contains(id) ? records[id] : nullptr; };
    auto value = [&](std::vector<std::string> texts) {
        records = {{12, std::make_shared<std::vector<std::string>>(1, "Weapon")}};
        auto resolved = std::make_shared<std::vector<std::string>>(std::move(texts));
        // Changes the texts through the shared pointer, so the result is read from the same
        // object.
        ResolveFormulas(resolved, find);
        return *resolved;
    };
    using Texts = std::vector<std::string>;
    // MID takes a start counted from 1 and a number of letters. From "Weapon", (1,3) takes "Wea",
    // and without a number it takes the rest. A negative start counts from the end, so -3 gives
    // "pon", and a negative number leaves letters off: (2,-1) gives "eapo". For the missing 99,
    // MID cuts the text "#99" itself, which gives "#9", but a plain reference stays as written.
    for (auto [formula, expected] : std::initializer_list<std::pair<const char*, const char*>>{
             {" = #12 ", "Weapon"},
             {"=MID(#12,1,3)", "Wea"},
             {"=mid(#12,2)", "eapon"},
             {"=MID(#12,-3)", "pon"},
             {"=MID(#12,2,-1)", "eapo"},
             {"=MID(#12,1,3)&'s'", "Weas"},
             {"=&'The 'MID(#12,1,3)", "The Wea"},
             {"=MID(#12,1,1)MID(#12,6,1)", "Wn"},
             {"=#12&'x'", ""},
             {" =MID(#12,1,3)", ""},
             {"=&'abc'", "=&'abc'"},
             {"=MID(#99,1,2)", "#9"},
             {"=#99", "=#99"}}) {
        CAPTURE(formula);
        CHECK(value({formula}) == Texts{expected});
    }
    // MID replaces only its own cell.
    CHECK(value({"Title", "=MID(#12,1,3)"}) == Texts{"Title", "Wea"});
    // A plain reference in the first cell replaces the whole list, so the second cell is gone.
    CHECK(value({"=#12", "=MID(#12,1,3)"}) == Texts{"Weapon"});
    // Each part would be valid alone; the formula is refused only because there are so many.
    std::string endless = "=";
    for (int i = 0; i < 2000; i++) endless += "MID(#12,1)";
    for (const char* refused : {"=MID(#12,9,2)", "=MID(#12)", "=MID()#12", endless.c_str()})
        CHECK_THROWS_AS(value({refused}), FormatException);
}

TEST_CASE("settings of a language can be for one country, for all countries or for all languages") {
    LanguageConfig config;
    config.enable = true;
    config.Load(
        "; offered\n[global settings]\nflag = switch\n[language settings]\ncode = en-US\n"
        "priority = 3\ncode = fr!\n[language settings:en]\ncode = ja\nflag = disable");
    // Codes are compared without regard to case.
    CHECK(config.GetLanguageSettings("EN-us").priority == 302);
    // This language has no flag of its own and takes the global one.
    CHECK(config.GetLanguageSettings("en-US").flag == LanguageConfig::Switch);
    // An exclamation mark excludes a language, and a code without a country covers all its
    // countries.
    CHECK(config.GetLanguageSettings("fr-CA").flag == LanguageConfig::Disable);
    CHECK(config.GetLanguageSettings("ja-JP").priority == 200);
    CHECK_THROWS(config.Load("[global settings]\nflag = perhaps"));
    CHECK_THROWS(config.Load("[config]\nversion = new"));
    CHECK_THROWS(config.Load("[language settings]\nnonsense"));

    // A header with brackets in it is none, and so a mistake inside a section.
    config.Load("[language settings (ja)]\nnonsense");
    // The message counts lines from 0, so the third is 2, and it shows the tab as a blank.
    CHECK_THROWS_WITH(config.Load("[config]\n\n[language settings\t(ja)]"),
                      "Failed to load language setting.\r\n2:[language settings (ja)]");
}

TEST_CASE("the default settings depend on the language for which the program was built") {
    constexpr int kNone = 0, kAll = LanguageConfig::Switch | LanguageConfig::Create,
                  kOff = LanguageConfig::Disable;
    // One row for each build language, with and without an archive of languages, and the settings
    // expected for three codes. The empty text in the settings is not compared.
    struct {
        int build;
        bool archive;
        LanguageConfig::Settings ja, en, fr;
    } cases[] = {
        {0, true, {"", 200, kNone}, {"", 0, kOff}, {"", 0, kOff}},
        {0, false, {"", 0, kNone}, {"", 0, kOff}, {"", 0, kOff}},
        {1, true, {"", 100, kOff}, {"", 200, kAll}, {"", 0, kAll}},
        {1, false, {"", 0, kOff}, {"", 0, kNone}, {"", 0, kOff}},
        {-1, true, {"", 100, kAll}, {"", 200, kAll}, {"", 0, kAll}},  // English is in use
        {-1, false, {"", 0, kOff}, {"", 200, kNone}, {"", 0, kOff}},
        {7, true, {"", 0, kNone}, {"", 0, kNone}, {"", 0, kNone}},
    };
    // Some rows depend on the language in use, so it must be fixed before the loop.
    Language::Set(Language::ENGLISH);
    for (const auto& c : cases) {
        LanguageConfig config;
        config.language = c.build;
        config.enable = c.archive;
        for (auto [code, wanted] : {std::pair("ja-JP", c.ja), {"en-US", c.en}, {"fr-FR", c.fr}}) {
            CAPTURE(c.build);
            CAPTURE(c.archive);
            CAPTURE(code);
            CHECK(config.GetLanguageSettings(code).priority == wanted.priority);
            CHECK(config.GetLanguageSettings(code).flag == wanted.flag);
        }
    }
}

TEST_CASE("the game uses the language of the device") {
    Machine machine;
    // The process number keeps test runs at the same time apart.
    auto folder = std::filesystem::temp_directory_path() / fmt::format("language.{}", getpid());
    std::filesystem::create_directories(folder);
    AssetReader::SetFolder(folder);
    // Files ending in .dat are encoded before they are saved. The bytes are taken by value because
    // Encode changes them in place.
    auto write = [&](const char* name, Bytes bytes) {
        if (std::string_view(name).ends_with(".dat")) Encrypter::Encode(bytes);
        std::ofstream(folder / name, std::ios::binary) << ToText(bytes);
    };
    // Starts the language selection anew for a device language and returns one text, whose
    // translation shows which language was chosen.
    auto speaks = [&](const char* locale) {
        machine.locale = locale;
        Language::Init();
        return Language::LT("続きから");
    };
    Config::PORTAL_SITE = "https://court.example";
    CHECK(speaks("ja-JP") == "続きから");
    CHECK(Config::URL_SITE.starts_with("https://court.example/android/?"));
    CHECK(speaks("en-US") == "Continue");
    CHECK(Config::URL_SITE.starts_with("https://court.example/android/en/?"));
    Config::PORTAL_SITE.clear();
    // Without a French pack the device gets English.
    CHECK(speaks("fr-FR") == "Continue");

    // A French pack with a second file that completes it. The settings exclude German.
    constexpr const char* kSettings =
        "[global settings]\nflag = switch\n[language settings]\ncode = de!";
    constexpr const char* kGerman = "@title,Deutsch\n@language,de\n@appli,25\n#3,Weiter";
    constexpr const char* kChinese = "@language,zh-cn\n@appli,25\n#3,继续";
    constexpr const char* kTaiwanese = "@language,zh-tw\n@appli,25\n#3,繼續";
    // Both French files translate number 3. The complete pack must win there, while number 4 comes
    // from the file that adds to it.
    write("language.dat",
          PackArchive({{"french(cpy).csv",
                        ToBytes("@title,Français\n@language,fr-fr\n#3,Encore\n#4,Quitter")},
                       {"french.csv", ToBytes(kFrench)},
                       {"german.csv", ToBytes(kGerman)},
                       {"chinese.csv", ToBytes(kChinese)},
                       {"taiwanese.csv", ToBytes(kTaiwanese)},
                       {"config.inf", ToBytes(kSettings)}}));
    // Number 4 must be in the templates, or its translation would have no place.
    std::string more = "\n4,lib.language,1-0,";
    write("language_pack_template_en.txt", ToBytes(kEnglish + more + "Quit"));
    write("language_pack_template_ja.txt", ToBytes(kJapanese + more + "終了"));
    write("language_pack_format.txt", ToBytes("text,10,9"));
    // Singapore gets the pack for zh-cn and Hong Kong the one for zh-tw, although neither country
    // has a pack of its own.
    CHECK(speaks("zh-SG") == "继续");
    CHECK(Language::IsLanguageSwitch());
    CHECK_FALSE(Language::IsLanguageCreate());
    CHECK(speaks("zh-HK") == "繼續");
    CHECK(speaks("fr-CA") == "Continuer");
    CHECK(Language::LT("終了") == "Quitter");
    CHECK(Language::GetLanguageCode() == "fr-FR");
    CHECK(speaks("ja-JP") == "続きから");

    // The player's choice is valid as long as the language is offered and the device keeps its
    // language.
    machine.preferences.emplace(folder / "preferences");
    CHECK(speaks("fr-FR") == "Continuer");
    CHECK(Language::SetLanguagePack("*English", {}, true));
    CHECK(speaks("fr-FR") == "Continue");
    CHECK(speaks("ja-JP") == "続きから");
    // The start in Japanese has ended the choice of English, so French is back.
    CHECK(speaks("fr-FR") == "Continuer");
    // The pack can be set, but the settings exclude German, so the next start ignores the choice.
    CHECK(Language::SetLanguagePack("german.csv", {}, true));
    CHECK(speaks("fr-FR") == "Continuer");

    // A pack from the player is saved, and reported only if the player agrees.
    Storage::Setup(folder);
    Config::ANALYTICS_SERVER = "https://court.example/pages";
    Bytes own = ToBytes("@author,Odo\n@language,fr\n@appli,25\n#3,Allons-y");
    // The question is asked once for each place, so each round needs an address of its own, and
    // the count grows from 1 to 2.
    for (bool shares : {false, true}) {
        machine.answer = shares ? Host::YES : Host::NO;
        std::string place = shares ? "https://odo.example/b.csv" : "https://odo.example/a.csv";
        REQUIRE(Language::SetLanguagePack(place, own, true));
        // Author and address are reported only after a yes. After a no, the language alone
        // remains.
        CHECK(Language::GetPageView() ==
              (shares ? List<std::string>{"fr", "Odo", URLEncoder::Encode(place)}
                      : List<std::string>{"fr"}));
        // Setting the same pack again must not ask again.
        CHECK(Language::SetLanguagePack(place, own, true));
        CHECK(machine.questions == (shares ? 2 : 1));  // once for each pack
        CHECK(speaks("fr-FR") == "Allons-y");
        CHECK(Language::GetCustomLanguagePackLocation() == place);
    }
    Config::ANALYTICS_SERVER.clear();

    // A pack that cannot be saved is not used, and a saved pack that cannot be read is no longer
    // used.
    {
        ExpectedErrors errors;
        auto copy = folder / "files" / "_custom_lang_pack.csv";
        REQUIRE(std::filesystem::remove(copy));
        // A folder with something in it takes the place of the file, so the copy can be neither
        // written nor simply replaced.
        std::filesystem::create_directories(copy / "in the way");
        CHECK_FALSE(Language::SetLanguagePack("https://odo.example/c.csv", own, true));
        // After the failure the earlier choice is still in force.
        CHECK(Language::GetCustomLanguagePackLocation() == "https://odo.example/b.csv");
        std::filesystem::remove_all(copy);
        // A pack with this number is refused, as in the first test, so loading fails and the
        // French pack is used.
        std::ofstream(copy) << "@appli,7";
        CHECK(speaks("fr-FR") == "Continuer");
        CHECK(errors.Count() == 2);
        // Reads the preferences from the file again. The count stays at 2 only if the broken
        // choice was also removed there and not just in memory.
        machine.preferences.emplace(folder / "preferences");  // as at the next start
        CHECK(speaks("fr-FR") == "Continuer");
        CHECK(errors.Count() == 2);
    }
    CHECK(Language::SetLanguagePack("*Japanese"));
    CHECK(Language::GetPageView() == List<std::string>{"*Japanese"});
    // Without preferences the choice of Japanese no longer applies.
    machine.preferences.reset();

    // The file is encoded correctly but is no archive. The game must still start, in English, and
    // report one error.
    write("language.dat", ToBytes("damaged"));
    ExpectedErrors errors;
    CHECK(speaks("fr-FR") == "Continue");
    CHECK(errors.Count() == 1);
    std::filesystem::remove_all(folder);
}
