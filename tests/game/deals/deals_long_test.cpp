/*
 * Breaks off the deals from four text files and expects an empty report, which means no complaint.
 * Only those in online.txt run with online set.
 */
#include <doctest/doctest.h>

#include <cstdlib>

#include "game/fixture/deals.h"

using namespace game;

// DEAL=lottery only tests deals with this word in their names.
TEST_CASE("whenever the game ends, each deal is complete or has not happened") {
    // Null if DEAL is not set; the filter is then empty.
    const char* only = std::getenv("DEAL");
    for (const char* file : {"shops.txt", "people.txt", "gifts.txt", "online.txt"})
        CHECK(BreakOff(ReadDeals(file), {.online = file == std::string("online.txt"),
                                         .waits = {0},
                                         .only = only ? only : ""}) == "");
}
