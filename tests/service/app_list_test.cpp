#include "service/app_list.h"

#include <doctest/doctest.h>

#include "base/config.h"
#include "language/language.h"

using namespace morvo;

TEST_CASE("a game's page in a store with numbers, in the player's language if there is one") {
    AppList list{.applis = {{.Language = "en", .AndPkg = "test.Game", .IOSId = "7"},
                            {.Language = "ja", .AndPkg = "test.game", .IOSId = "8"},
                            {.Language = "ja", .AndPkg = "test.none"}}};
    Language::Set(Language::ENGLISH);
    CHECK(list.StorePage("test.game") == "");  // we are in no such store
    Config::URL_APP_STORE = "https://store.test";
    CHECK(list.StorePage("TEST.game") == "https://store.test/app/id7?mt=8");
    CHECK(list.StorePage("test.none") == "");
    Language::Set(Language::JAPANESE);
    CHECK(list.StorePage("test.game") == "https://store.test/jp/app/id8?mt=8");
    Language::Set(Language::ENGLISH);
    Config::URL_APP_STORE = "";
}
