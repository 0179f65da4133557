#include <algorithm>
#include <set>

#include <doctest/doctest.h>

#include "game/fixture/soak.h"
#include "trials.h"

using namespace game;

TEST_CASE("all kinds of buildings are moved, removed and improved while people use them") {
    int changes = 0;
    std::set<std::string> unchanged;
    for (int seed = 1; seed <= Trials(10); seed++) {
        CAPTURE(seed);
        Soak village({.people = 60, .seed = uint64_t(seed), .renovates = true});
        village.LiveThrough(9);
        changes += village.works().count();
        std::set<std::string> here = village.works().Unchanged();
        if (seed == 1) unchanged = here;
        std::erase_if(unchanged, [&](const std::string& kind) { return !here.contains(kind); });
    }
    for (const std::string& kind : unchanged) FAIL_CHECK(kind, " was never changed");
    MESSAGE(changes, " changes");
}
