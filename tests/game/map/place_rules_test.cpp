// The rules for where something can be built, tested on rows of cells inside a town.
#include <map>

#include "game/ecs/components.h"
#include "game/ecs/senses.h"
#include "game/fixture/cursor.h"
#include "game/fixture/first_town.h"
#include "game/map/destruct_system.h"

using namespace game;

namespace {

// Rows run to the right from here, so the letter at index i stands for cell (131 + i, 140).
constexpr Location kFirst{131, 140};  // of a row

// A letter for each cell: . ground, ~ water, r dirt path, g gravel path, w fence, b edge of a plot,
// T torch, x building site, s sand
void Lay(World& world, std::string_view row) {
    const std::map<char, std::string_view> kChips{
        {'.', "草地"},     {'~', "浅瀬"},       {'r', "土の道"},
        {'g', "砂利道"},   {'w', "丸太の防壁"}, {'b', "敷地のふち"},
        {'T', "たいまつ"}, {'x', "見張り台"},   {'s', "砂地"}};
    for (Location at = kFirst; char letter : row) {
        // Whatever the row before has left on the cell is removed first.
        DestructSystem::DestructChip(world, {.xi = at.x, .yi = at.y});
        // The range is a single cell, so a chip that normally covers more still takes up just its
        // own letter. Only x starts a construction; the others are simply put there.
        ChipPlaceSystem::PlaceChip(world, {.xi = at.x,
                                           .yi = at.y,
                                           .chip = &ChipCalled(kChips.at(letter)),
                                           .range = {at},
                                           .constructStart = letter == 'x',
                                           .force = true});
        at.x++;
    }
}

// One letter for each answer lets a whole row be compared as a string. A refusal without a letter
// becomes ?, which no case expects, so it fails the test.
char LetterOf(Refusal why) {
    switch (why) {
        case Refusal::None:
            return '+';
        case Refusal::Water:
            return '~';
        case Refusal::NoWater:
            return 'd';  // too dry
        case Refusal::BuildingSite:
            return 'x';
        case Refusal::NotCleared:
            return 't';
        case Refusal::NoSoil:
            return 's';
        case Refusal::InsideTown:
            return 'i';
        case Refusal::SameAlready:
            return '=';
        case Refusal::NoBarrier:
            return 'w';
        case Refusal::GapInBarrier:
            return 'g';
        case Refusal::NoEntranceHere:
            return 'b';
        case Refusal::AlreadyExpanded:
            return 'e';
        default:
            return '?';
    }
}

}  // namespace

TEST_CASE("which map chips can be built on which cells of a town") {
    FirstTown realm(0);
    World& world = realm.world;
    // The hall gives the cells of the row a town to belong to, and it is also the reason why a
    // second hall is refused.
    ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &realm.Chip("タウンホール")});
    const struct {
        std::string what;
        int dir;
        std::string row, answers;
    } cases[] = {
        {"たいまつ", 0, ".~rTx", "+~t=x"},
        {"木の倉", 0, ".~rTx", "+~ttx"},
        {"土の道", 0, ".~rgT", "+~++t"},  // a path replaces another path
        {"にんじん畑", 0, ".~rs", "+~ts"},
        {"麦畑", 0, ".~rs", "+~t+"},  // can also be built on sand
        {"埋め立て", 0, ".~r~", "d+d+"},
        {"タウンホール", 0, ".~", "i~"},  // each town has one hall
        {"見張り台", 0, "x..", "xee"},    // the building site will get this land
        {"丸太の防壁", 0, ".w~", "+=~"},
        {"防壁玄関", 0, ".www.", "ww+ww"},  // between two pieces of the fence …
        {"防壁玄関", 1, ".www.", "wwwww"},  // … and not across it
        {"防壁玄関", 0, ".w.w.", "wwgww"},
        {"玄関", 0, ".bbb.", "bb+bb"},
        {"玄関", 3, ".bbb.", "bbbbb"},
    };
    // Each case lays its row anew, so the cases don't depend on what the one before has built.
    for (const auto& c : cases) {
        CAPTURE(c.what);
        CAPTURE(c.row);
        CAPTURE(c.dir);
        Lay(world, c.row);
        std::string answers;
        // The chip is asked about at each cell in turn, with the direction of the case.
        for (int i = 0; i < int(c.row.size()); i++)
            answers += LetterOf(
                ChipPlaceSystem::WhyNot(world, kFirst.x + i, kFirst.y, c.dir, &realm.Chip(c.what)));
        CHECK(answers == c.answers);
    }
}

TEST_CASE("the town where something is built pays for it") {
    FirstTown realm(2);
    World& world = realm.world;
    const auto& towns = world.system<TownSystem>();
    auto& mode = world.system<ChipPlaceSystem>();
    // The mode has to be on and have a chip to build before the updates below.
    mode.SetEnabled(true);
    mode.SetMapChipData(realm.Chip("井戸"));
    // The cursor goes to the hall of each town in turn, and a single update must make that town
    // the current one. The test checks this choice, not a payment.
    for (const Entity* town : towns.towns()) {
        MoveCursor(world, At(*town->town().townhall));
        mode.Update(0);
        CHECK(towns.currentTown() == town);
    }
    mode.SetEnabled(false);
}

TEST_CASE("a chip that somebody puts down is built there if the place allows it") {
    FirstTown realm(0);
    World& world = realm.world;
    ChipPlaceSystem::PlaceChip(world, {.xi = 135, .yi = 135, .chip = &realm.Chip("タウンホール")});
    Lay(world, ".~");
    // Index 0 is ground, where a torch can stand, and index 1 is shallow water, where it is
    // refused.
    for (int i : {0, 1}) {
        const Location at{kFirst.x + i, kFirst.y};
        // What is carried is an entity of its own with a chip and a cell, separate from the chips
        // of the map.
        Entity& carried = world.CreateEntity()
                              .AddMapChip({.dataId = realm.Chip("たいまつ").id})
                              .AddCell({.xi = at.x, .yi = at.y});
        world.system<ChipPlaceSystem>().OnDropoff(&carried);
        bool isLand = i == 0;
        // Building uses up the carried entity, while a refusal leaves it alive. After the call it
        // may be gone, so the test only asks whether it is alive.
        CHECK(IsAlive(&carried) != isLand);
        // Comparing with isLand covers both outcomes: the torch must be on the map on land and
        // must not be there on water.
        CHECK((MapSystem::GetMapChip(world, at.x, at.y, true)->mapChip().GetData().name ==
               "たいまつ") == isLand);
    }
}
