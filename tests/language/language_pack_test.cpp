#include "language/language_pack.h"

#include <doctest/doctest.h>

#include <fstream>

#include "base/config.h"
#include "base/errors.h"
#include "base/text.h"
#include "expected_errors.h"
#include "host/host.h"
#include "host/preferences.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "language/language.h"
#include "language/language_config.h"
#include "language/pack_formulas.h"
#include "language/pack_template.h"

using namespace morvo;

namespace {

constexpr const char* kEnglish =
    "1,text,0-1,Hello\n2,text,1-1&2-1,Good day\n,,,and good night\n3,lib.language,0-0,Continue";
constexpr const char* kJapanese =
    "1,text,0-1,こんにちは\n2,text,1-1&2-1,いい日\n,,,おやすみ\n3,lib.language,0-0,続きから";
constexpr const char* kFrench =
    "@title,Français\n@language,fr-fr\n@appli,25\n\n#1,Bonjour\n#2,\"Bonne \"\"journée\"\"\"\n"
    ",et bonne nuit\n#3,Continuer\n#99,Perdu";

std::string ToText(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

class Machine : public Host {
  public:
    std::string locale;
    std::optional<Preferences> preferences;
    std::string Locale() override { return locale; }
    Preferences* GetPreferences() override { return preferences ? &*preferences : nullptr; }
};

}  // namespace

TEST_CASE("a pack puts its words into the game's files, whatever their number of cells") {
    LanguagePack pack(kFrench, kEnglish, kJapanese);
    CHECK(pack.code == "fr-FR");
    CHECK(pack.folders == std::vector<std::string>{"fr-FR", "fr"});
    Bytes file = ToBytes("a\tHello\nb\tGood day\tand good night\tz\nc\tGood day\tand good night");
    CHECK(
        ToText(pack.Convert("texts/Text.txt", file)) ==
        "a\tBonjour\nb\tBonne \"journée\"\tet bonne nuit\tz\nc\tBonne \"journée\"\tet bonne nuit");
    CHECK(pack.Convert("other.txt", file) == file);
    CHECK(*pack.programTexts.Find("続きから") == "Continuer");
    CHECK_THROWS(LanguagePack("@appli,7\n#1,Bonjour", kEnglish, kJapanese));
    CHECK_THROWS(LanguagePack(kFrench, "x,text,0-1,Hello", kJapanese));
}

TEST_CASE("a translation stands where the original does, in letters that leave it room") {
    constexpr const char* kPlaced =
        "1,text,0-0,<po=c>Hello</po>\n2,text,0-1,Bye\n3,text,0-2,<po=r>Yo";
    auto convert = [&](std::string_view lines) {
        LanguagePack pack("@appli,25\n" + std::string(lines), kPlaced, kPlaced);
        return ToText(pack.Convert("text.txt", ToBytes("a\tb\tc")));
    };
    CHECK(convert("#1,Salut\n#2,Adieu") == "<po=c>Salut</po>\tAdieu\tc");
    CHECK(convert("#1,<po=c><po=c>Salut") == "<po=c>Salut</po>\tb\tc");
    CHECK(convert("#1,Salut\n#3,=#1") == "<po=c>Salut</po>\tb\t<po=r>Salut");

    std::string original(60, 'a');
    std::string texts = "1,text,0-0," + original;
    auto scale = [&](const std::string& head, size_t length) {
        std::string pack = "@appli,25\n" + head + "\n#1," + std::string(length, 'a');
        return LanguagePack(pack, texts, texts).scale;
    };
    CHECK(scale("", 60) == 100);
    CHECK(scale("", 62) == 100);  // hardly longer
    CHECK(scale("@scale,AUTO", 80) == 75);
    CHECK(scale("@language,th", 80) == 63);
    CHECK(scale("@scale,80%", 60) == 80);
    CHECK(scale("@scale,0", 60) == 100);
    CHECK(scale("@scale,abc", 60) == 100);
}

TEST_CASE("translations refer to others and take parts of them") {
    std::map<int, PackTexts> records;
    auto find = [&](int id) { return records.contains(id) ? records[id] : nullptr; };
    auto value = [&](std::vector<std::string> texts) {
        records = {{12, std::make_shared<std::vector<std::string>>(1, "Weapon")}};
        auto resolved = std::make_shared<std::vector<std::string>>(std::move(texts));
        ResolveFormulas(resolved, find);
        return *resolved;
    };
    using Texts = std::vector<std::string>;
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
    CHECK(value({"Title", "=MID(#12,1,3)"}) == Texts{"Title", "Wea"});
    CHECK(value({"=#12", "=MID(#12,1,3)"}) == Texts{"Weapon"});
    std::string endless = "=";
    for (int i = 0; i < 2000; i++) endless += "MID(#12,1)";
    for (const char* refused : {"=MID(#12,9,2)", "=MID(#12)", "=MID()#12", endless.c_str()})
        CHECK_THROWS_AS(value({refused}), FormatException);
}

TEST_CASE("a pack for translators contains the texts of the game") {
    constexpr const char* kTexts =
        "1,text,0-0,Sword+1\n2,text,0-1,Sword+12\n3,text,0-2,A \"sword\"\n,,,and more\n"
        "4,text,1-0,Shield\n5,text,1-1,Shield\n6,text,1-2,<po=r>Shield-2</po>\n7,text,1-3,10";
    TranslatorPack made = MakeLangPackTemplate(kTexts, false, 164);
    CHECK(made.file == "Ostrel.csv");
    CHECK(made.text.find("\"=MID(#00001,1,-2)&'+12'\"") != std::string::npos);
    Bytes file = ToBytes(
        "Sword+1\tSword+12\tA \"sword\"\tand more\nShield\tShield\t<po=r>Shield-2</po>\t10");
    CHECK(ToText(LanguagePack(made.text, kTexts, kTexts).Convert("text.txt", file)) ==
          ToText(file));
}

TEST_CASE("settings of a language: for its country, for all countries, for all languages") {
    LanguageConfig config;
    config.enable = true;
    config.Load(
        "; offered\n[global settings]\nflag = switch\n[language settings]\ncode = en-US\n"
        "priority = 3\ncode = fr!\n[language settings: en]\ncode = ja\nflag = disable");
    CHECK(config.GetLanguageSettings("EN-us").priority == 302);
    CHECK(config.GetLanguageSettings("en-US").flag == LanguageConfig::Switch);
    CHECK(config.GetLanguageSettings("fr-CA").flag == LanguageConfig::Disable);
    CHECK(config.GetLanguageSettings("ja-JP").priority == 200);
    CHECK_THROWS(config.Load("[global settings]\nflag = perhaps"));
    CHECK_THROWS(config.Load("[language settings]\nnonsense"));
}

TEST_CASE("the game takes the language of the machine") {
    Machine machine;
    auto folder = std::filesystem::temp_directory_path() / fmt::format("language.{}", getpid());
    std::filesystem::create_directories(folder);
    AssetReader::SetFolder(folder);
    auto write = [&](const char* name, Bytes bytes) {
        if (std::string_view(name).ends_with(".dat")) Encrypter::Encode(bytes);
        std::ofstream(folder / name, std::ios::binary) << ToText(bytes);
    };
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
    CHECK(speaks("fr-FR") == "Continue");

    // A French pack and a second file that completes it; German is not offered any more.
    constexpr const char* kSettings =
        "[global settings]\nflag = switch\n[language settings]\ncode = de!";
    constexpr const char* kGerman = "@title,Deutsch\n@language,de\n@appli,25\n#3,Weiter";
    constexpr const char* kChinese = "@language,zh-cn\n@appli,25\n#3,继续";
    constexpr const char* kTaiwanese = "@language,zh-tw\n@appli,25\n#3,繼續";
    write("language.dat",
          PackArchive({{"french(cpy).csv",
                        ToBytes("@title,Français\n@language,fr-fr\n#3,Encore\n#4,Quitter")},
                       {"french.csv", ToBytes(kFrench)},
                       {"german.csv", ToBytes(kGerman)},
                       {"chinese.csv", ToBytes(kChinese)},
                       {"taiwanese.csv", ToBytes(kTaiwanese)},
                       {"config.inf", ToBytes(kSettings)}}));
    std::string more = "\n4,lib.language,1-0,";
    write("language_pack_template_en.txt", ToBytes(kEnglish + more + "Quit"));
    write("language_pack_template_ja.txt", ToBytes(kJapanese + more + "終了"));
    write("language_pack_format.txt", ToBytes("text,10,9"));
    CHECK(speaks("zh-SG") == "继续");
    CHECK(speaks("zh-HK") == "繼續");
    CHECK(speaks("fr-CA") == "Continuer");
    CHECK(Language::LT("終了") == "Quitter");
    CHECK(Language::GetLanguageCode() == "fr-FR");
    CHECK(speaks("ja-JP") == "続きから");

    // A choice of the player is valid as long as it is offered and the machine keeps its language.
    machine.preferences.emplace(folder / "preferences");
    CHECK(speaks("fr-FR") == "Continuer");
    CHECK(Language::SetLanguagePack("*English", {}, true));
    CHECK(speaks("fr-FR") == "Continue");
    CHECK(speaks("ja-JP") == "続きから");
    CHECK(speaks("fr-FR") == "Continuer");
    CHECK(Language::SetLanguagePack("german.csv", {}, true));
    CHECK(speaks("fr-FR") == "Continuer");
    machine.preferences.reset();

    write("language.dat", ToBytes("damaged"));
    ExpectedErrors errors;
    CHECK(speaks("fr-FR") == "Continue");
    CHECK(errors.Count() == 1);
    std::filesystem::remove_all(folder);
}

TEST_CASE("a pack for translators, filled in, gives the game another language") {
    Machine machine;
    machine.locale = "ja-JP";
    AssetReader::SetFolder(std::getenv("CONTENT_DIR"));
    auto read = [](const char* name) { return ToText(AssetReader::GetData(name).value()); };
    std::string pack = MakeLangPackTemplate(read("language_pack_template_en.txt"), false, 164).text;
    auto load = [&] {
        Language::Init();
        return Language::SetLanguagePack("https://court.example/pack.csv", ToBytes(pack));
    };
    auto table = [](const char* file) {
        return ToText(JarInflater(AssetReader::GetData("xls.dat").value()).GetData(file).value());
    };
    Language::Init();
    Language::SetLanguagePack("*English");
    std::string items = table("item.txt");
    REQUIRE(load());
    CHECK(table("item.txt") == items);  // still in English

    auto lines = ReadTemplate(read("language_pack_template_ja.txt"));
    auto translate = [&](const char* file, const char* text, const char* translation) {
        auto line = std::ranges::find_if(lines, [&](const TemplateLine& line) {
            return line.file == file && (!text || line.text == text);
        });
        REQUIRE(line != lines.end());
        size_t at = pack.find(fmt::format("\n\"#{:05}\",", *line->id));
        REQUIRE(at != pack.npos);
        at = pack.find(',', at) + 1;
        pack.replace(at, pack.find('\n', at) - at, translation);
        return line->text;
    };
    translate("lib.language", "続きから", "Poursuivre");
    translate("lib.language", "セーブ", "Sauver");  // a text and a label
    std::string text = translate("text", nullptr, "Bonjour");
    translate("item", nullptr, "Hareng");
    REQUIRE(load());
    CHECK(Language::LT("続きから") == "Poursuivre");
    CHECK(Language::TranslateSoftLabel("セーブ") == "Sauver");
    CHECK(Language::LT(text) == "Bonjour");
    CHECK(table("item.txt").find("\tHareng\t") != std::string::npos);
    Language::SetLanguagePack("*Japanese");
}
