/*
 * Lets crowded villages live one after another while their buildings are changed, adds up the
 * changes and keeps the kinds that no village has changed yet. In a full run it goes on past the
 * planned number until no such kind is left, or until twice as many villages have lived.
 */
#include <algorithm>
#include <map>
#include <set>

#include <doctest/doctest.h>

#include "game/fixture/soak.h"
#include "trials.h"

using namespace game;

TEST_CASE("all kinds of buildings are moved, removed and improved while people use them") {
    constexpr int kVillages = 10;
    constexpr bool kAllKinds = Trials(kVillages) == kVillages;  // fewer villages do not reach them
    std::map<std::string, int> changes;
    std::set<std::string> unchanged;
    auto isEnough = [&](int villages) {  // chance may leave out a kind, so there are some more
        return villages >= Trials(kVillages) &&
               (!kAllKinds || unchanged.empty() || villages == 2 * kVillages);
    };
    for (int seed = 1; !isEnough(seed - 1); seed++) {
        CAPTURE(seed);
        Soak village({.people = 60,
                      .seed = uint64_t(seed),
                      .neighbour = seed % 2 ? "hall" : "",  // buildings also change towns
                      .renovates = true});
        village.LiveThrough(9);
        for (const auto& [what, count] : village.works().Counts()) changes[what] += count;
        std::set<std::string> here = village.works().Unchanged();
        // The first village fills the set, and each later one can only shrink it: {A, B} followed
        // by {B, C} leaves {B}.
        if (seed == 1) unchanged = here;
        std::erase_if(unchanged, [&](const std::string& kind) { return !here.contains(kind); });
    }
    if (kAllKinds)
        for (const std::string& kind : unchanged) FAIL_CHECK(kind, " was never changed");
    for (const auto& [what, count] : changes) MESSAGE(count, " times ", what);
}
