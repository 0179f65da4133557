/*
 * Loads language packs while a screen is open and checks that drawn texts and table names change
 * together. The packs are made from the game's own template, in which single cells are replaced. A
 * pack that fails must leave the earlier language in place, and the languages of the game itself
 * can be chosen again after that.
 */
#include "base/config.h"
#include "expected_errors.h"
#include "game/data/item_data.h"
#include "game/ecs/components.h"
#include "game/fixture/stage.h"
#include "game/screens/town/open.h"
#include "language/translator_pack.h"

namespace game {
namespace {

// The file for translators, with some texts translated.
std::string Translated(std::initializer_list<std::pair<const char*, const char*>> texts) {
    std::string pack = Language::MakeLangPackTemplate(false, Config::APPLI_VERSION).orgData;
    for (auto [text, translation] : texts) {
        // Matches a quoted cell at the end of a line, so that a longer text containing the same
        // words is not hit. For example ,"Timber store" becomes ,Grange à bois without quotes.
        std::string cell = fmt::format(",\"{}\"\n", text);
        size_t at = pack.find(cell);
        CAPTURE(text);
        REQUIRE(at != pack.npos);
        pack.replace(at, cell.size(), fmt::format(",{}\n", translation));
    }
    return pack;
}

}  // namespace

TEST_CASE("a language pack from any address changes all texts of the running game") {
    Stage stage;
    ItemData& bread = *Data::itemData.First([](const ItemData& item) { return item.name != ""; });
    // A copy, because loading a pack changes the name in the table.
    std::string name = bread.name;
    bread.Find(true);
    stage.Open(CreateBuild());
    stage.Tap("Stores");
    REQUIRE(stage.Shows("Timber store"));

    auto load = [&](const std::string& pack) {
        bool loaded =
            Language::SetLanguagePack("https://court.example/a.csv", morvo::ToBytes(pack));
        stage.Wait(2);
        return loaded;
    };
    REQUIRE(load(Translated({{"What shall we build?", "Que bâtir ?"},
                             {"Timber store", "Grange à bois"},
                             {name.c_str(), "Miche"}})));
    CHECK(stage.Shows("Que bâtir ?"));
    CHECK(stage.Shows("Grange à bois"));
    CHECK_FALSE(stage.Shows("Timber store"));
    CHECK(bread.name == "Miche");
    CHECK(bread.isFound());  // the player's progress stays

    // A pack is refused completely if a table cannot be read with it.
    {
        ExpectedErrors errors;
        // The line breaks in the second translation put five extra lines into the pack, which
        // spoils a table.
        CHECK_FALSE(load(Translated(
            {{"What shall we build?", "Was bauen?"}, {name.c_str(), "Brot\n,x\n,x\n,x\n,x\n,x"}})));
        CHECK(errors.Count() > 0);
    }
    // The first text of the refused pack was fine, and yet it must not appear.
    CHECK(stage.Shows("Que bâtir ?"));
    CHECK(bread.name == "Miche");

    CHECK(Language::SetLanguagePack("*Japanese"));
    stage.Wait(2);
    CHECK(stage.Shows("木の倉"));
    CHECK(Language::SetLanguagePack("*English"));
    stage.Wait(2);
    CHECK(stage.Shows("Timber store"));
    CHECK(bread.name == name);
}

}  // namespace game
