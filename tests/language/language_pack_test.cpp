#include "language/language_pack.h"

#include <doctest/doctest.h>

#include <fstream>

#include "expected_errors.h"
#include "host/host.h"
#include "io/asset_reader.h"
#include "io/encrypter.h"
#include "io/jar_inflater.h"
#include "language/language.h"
#include "language/language_config.h"

using namespace morvo;

namespace {

constexpr const char* english =
    "1,text,0-1,Hello\n2,text,1-1&2-1,Good day\n,,,and good night\n3,lib.language,0-0,Continue";
constexpr const char* japanese =
    "1,text,0-1,こんにちは\n2,text,1-1&2-1,いい日\n,,,おやすみ\n3,lib.language,0-0,続きから";
constexpr const char* french =
    "@title,Français\n@language,fr-fr\n@appli,25\n\n#1,Bonjour\n#2,\"Bonne \"\"journée\"\"\"\n"
    ",et bonne nuit\n#3,Continuer\n#99,Perdu";

Bytes ToBytes(std::string_view text) { return {text.begin(), text.end()}; }
std::string ToText(const Bytes& bytes) { return {bytes.begin(), bytes.end()}; }

class Machine : public Host {
  public:
    std::string locale;
    std::string Locale() override { return locale; }
};

}  // namespace

TEST_CASE("a pack puts its words into the game's files, whatever their number of cells") {
    LanguagePack pack(french, english, japanese);
    CHECK(pack.code == "fr-FR");
    CHECK(pack.folders == std::vector<std::string>{"fr-FR", "fr"});
    Bytes file = ToBytes("a\tHello\nb\tGood day\tand good night\tz\nc\tGood day\tand good night");
    CHECK(
        ToText(pack.Convert("texts/Text.txt", file)) ==
        "a\tBonjour\nb\tBonne \"journée\"\tet bonne nuit\tz\nc\tBonne \"journée\"\tet bonne nuit");
    CHECK(pack.Convert("other.txt", file) == file);
    CHECK(*pack.programTexts.Find("続きから") == "Continuer");
    CHECK_THROWS(LanguagePack("@appli,7\n#1,Bonjour", english, japanese));
    CHECK_THROWS(LanguagePack(french, "x,text,0-1,Hello", japanese));
}

TEST_CASE("the settings of a language: its own, those of all countries, those of all") {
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

TEST_CASE("the game speaks as the machine does") {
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
    CHECK(speaks("ja-JP") == "続きから");
    CHECK(speaks("en-US") == "Continue");
    CHECK(speaks("fr-FR") == "Continue");

    write("language.dat",
          PackArchive({{"french.csv", ToBytes(french)},
                       {"config.inf", ToBytes("[global settings]\nflag = switch")}}));
    write("language_pack_template_en.txt", ToBytes(english));
    write("language_pack_template_ja.txt", ToBytes(japanese));
    CHECK(speaks("fr-CA") == "Continuer");
    CHECK(Language::GetLanguageCode() == "fr-FR");
    CHECK(speaks("ja-JP") == "続きから");

    write("language.dat", ToBytes("damaged"));
    ExpectedErrors errors;
    CHECK(speaks("fr-FR") == "Continue");
    CHECK(errors.Count() == 1);
    std::filesystem::remove_all(folder);
}
