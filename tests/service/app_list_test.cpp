/*
 * Checks how AppList picks an entry by package name and language and builds its store address.
 */
#include "service/app_list.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("the page of a game in a store with numbers, if possible in the player's language") {
    AppList list{.applis = {{.Language = "en", .AndPkg = "test.Game", .IOSId = "7"},
                            {.Language = "ja", .AndPkg = "test.game", .IOSId = "8"},
                            {.Language = "ja", .AndPkg = "test.none"}}};
    Language::Set(Language::ENGLISH);
    CHECK(list.StorePage("test.game") == "");  // no such store is set
    Config::URL_APP_STORE = "https://store.test";
    // The case of a package name does not matter: this finds "test.Game" with number 7.
    CHECK(list.StorePage("TEST.game") == "https://store.test/app/id7?mt=8");
    // An entry without a store number has no page.
    CHECK(list.StorePage("test.none") == "");
    Language::Set(Language::JAPANESE);
    // Japanese selects number 8 and adds "/jp" to the address.
    CHECK(list.StorePage("test.game") == "https://store.test/jp/app/id8?mt=8");
    Language::Set(Language::ENGLISH);
    Config::URL_APP_STORE = "";
}
