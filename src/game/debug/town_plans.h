#pragma once
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "base/coordinate.h"
#include "game/game.h"

// Plans of the prepared towns, drawn as text. towns.cpp builds them.
namespace game::town_plans {

// A town as text: each letter is the upper corner of a building or a plot.
struct Plan {
    std::span<const std::string_view> rows;
    char lookAt;
    std::optional<Location> corner = {};  // none: any place with dry land
    int rank = 14;                        // allows 21 residents
    int people = 0;                       // at least; people without a house are lodgers
    bool isRough = false;                 // leaves out things that cannot be placed
};

// A village of twenty between the river and the sea
inline constexpr std::string_view kVillageRows[] = {
    "..........................",  //
    "....G.W.%+F.K..%+.........",  //
    ".........+.....%+c........",  //
    "....=a...:*::::*:......N..",  //
    "....=....:::O.:::.........",  //
    "....=....:~:..:~:.........",  //
    "....=....:M.::M.:.....V.&.",  //
    "....T+++++..::..+++++T....",  //
    "e...b....+R....P+h....d...",  //
    ".........+%.H..%+.........",  //
    ".........+%....%+.........",  //
    ".........+......+.........",  //
    ".=.o.....+C.....+.....%=I.",  //
    ".===+++++++++++++++++++==.",  //
    "..p.=w...=Y..%.%.l........",  //
    "....=....=................",  //
    "....=....=................",  //
    "....=....=^...............",  //
    "====T=====................",  //
    "...E.k....................",  //
    "i.........................",  //
    "..........................",  //
    "..........................",  //
    "..........................",  //
    "..........................",  //
};
inline constexpr Plan kVillage{.rows = kVillageRows, .lookAt = 'O', .corner = Location{130, 112}};

// A hundred people around a square. The town hall is at its upper end and shops are on both sides.
// Avenues with lamps and flowers lead to the sea and to the pond
inline constexpr std::string_view kCityRows[] = {
    "W.G.F..K..........................",  //
    ".......Y...a...d...f...e...a......",  //
    ".....+............................",  //
    ".....+............................",  //
    ".....+....T.......................",  //
    ".....++....++++++++++++++++++++...",  //
    "........H...1..2..3..4............",  //
    ".....T..................c.........",  //
    "...........::::::::::.........N...",  //
    "......+....*::::::::*.............",  //
    "......+.5..:S::::::::.........&...",  //
    "......+....:::::::M.:R............",  //
    ".....~+...o:::%~:%..:%*%%*%%*.T...",  //
    "......+.6..::::O.::::++++++++++I..",  //
    "......+....::::..::::++++++++++...",  //
    "......+...C:::%:~%:J:%*%%*%%*.....",  //
    ".....P+.7..::M.::::::...h.....T...",  //
    "......+....::..::::::.............",  //
    ".....~+....*::::::::*..........V..",  //
    "......+.8.R%++%...................",  //
    "......+....*++*...................",  //
    "......+....%++%.......++++++++....",  //
    "......+e...%++%^.....b......E.....",  //
    "......+....*++*............w......",  //
    "......+....%++%...................",  //
    "......+....%++%l..................",  //
    "......+++++*++*...................",  //
    "......+++++.++.......++++++.......",  //
    "......+f....++..............T.....",  //
    "......+....*++*...................",  //
    "......+.....++.++++++++++++.......",  //
    "...............T..................",  //
    "..................................",  //
};
inline constexpr Plan kCity{
    .rows = kCityRows, .lookAt = 'O', .rank = 99, .people = 100, .isRough = true};

// A cook who bakes, and neighbours who buy the food
inline constexpr std::string_view kBakehouseRows[] = {
    "..................",  //
    "...........H...F..",  //
    "..................",  //
    "..................",  //
    "...b....=.........",  //
    "........=f...e....",  //
    "........=.........",  //
    "........=.........",  //
    "........=.........",  //
    "...==============.",  //
    ".......C..........",  //
};
inline constexpr Plan kBakehouse{.rows = kBakehouseRows, .lookAt = 'b'};

// One researcher in the laboratory and one at home, a hall for each kind of collection, and a ruler
// who receives guests
inline constexpr std::string_view kAcademyRows[] = {
    "...K...C............",  //
    "....................",  //
    ".........r..........",  //
    "...m..........u.....",  //
    "....................",  //
    "....................",  //
    "....................",  //
    ".........H..........",  //
    "....................",  //
    "....D.A.....BL..E...",  //
    "....................",  //
    "...q.....s....x.....",  //
    "....................",  //
    "....................",  //
    "....................",  //
    "....................",  //
};
inline constexpr Plan kAcademy{.rows = kAcademyRows, .lookAt = 'L', .corner = Location{132, 112}};

// Ids of records in content/tables/buildings.tsv and furniture.tsv
enum : int {
    kEntrance = 79,
    kHall = 90,
    kSignpost = 93,
    kDirtPath = 100,
    kCobbles = 102,
    kFlagstones = 105,
    kSmallPlot = 115,
    kPlot = 116,
    kLargePlot = 117,
    kWheat = 125,
    kHayStore = 142,
    kTimberStore = 143,
    kLarder = 144,
    kChestYard = 148,
    kGoodsYard = 149,
    kWatchtower = 160,
    kFeedingTable = 167,
    kMine = 168,
    kLaboratory = 172,
    kSpring = 173,
    kCollectorsHall = 201,
    kInsectCorner = 207,
    kFishingPond = 208,
    kTorch = 209,
    kCopperBox = 210,
    kPasture = 213,
    kCurioShop = 180,
    kSmithy = 185,
    kJobOffice = 187,
    kTimberMerchant = 188,
    kMoneyChanger = 193,
    kMonsterShop = 195,
    kLuckyHut = 196,
    kGearExchange = 198,
    kFountain = 260,
    kStatue = 261,
    kWell = 262,
    kBench = 263,
    kStreetLamp = 264,
    kFlowerBed = 265,
    kWindmill = 266,
    kLighthouse = 267,
    kHerringStall = 270,
    kClockTower = 271,
    kBeehives = 272,
    kCampfire = 275,
    kLodgersBed = 306,
};
enum : int {
    kCottage = 0,
    kPalace = 1,
    kWeaponShop = 2,
    kGeneralStore = 4,
    kJoiner = 5,
    kInn = 7,
    kBakery = 8,
    kStudy = 12,
    kBeetleHouse = 15,
    kFishHouse = 16,
    kMenagerie = 17,
    kGallery = 18,
};

// Built in this order: towers bring land, and buildings that need free ground come before the
// paths.
struct Building {
    char letter;
    int chip;
    int width = 1, height = 1;  // of a field or a store
};
inline constexpr Building kBuildings[] = {
    {'T', kWatchtower},   {'G', kHayStore, 2, 2},  {'W', kTimberStore, 2, 2},
    {'F', kLarder, 2, 2}, {'K', kGoodsYard, 3, 2}, {'Y', kChestYard, 2, 2},
    {'V', kMine},         {'P', kSpring},          {'R', kSignpost},
    {'t', kTorch},        {'w', kWheat, 4, 4},     {'p', kPasture, 2, 4},
    {'E', kFeedingTable}, {'O', kFountain},        {'M', kHerringStall},
    {'N', kWindmill},     {'I', kLighthouse},      {'o', kWell},
    {'~', kBench},        {'*', kStreetLamp},      {'%', kFlowerBed},
    {'&', kBeehives},     {'L', kLaboratory},      {'^', kCampfire},
    {'=', kDirtPath},     {'+', kCobbles},         {':', kFlagstones},
    {'C', kCopperBox},    {'D', kCollectorsHall},  {'A', kInsectCorner},
    {'B', kFishingPond},  {'S', kStatue},          {'J', kClockTower},
};
// These shops wait on the island until the first town includes them. Other towns build something
// else in their place.
struct Shop {
    char letter;
    int shop, elsewhere;
};
inline constexpr Shop kShops[] = {
    {'1', kCurioShop, kHerringStall}, {'2', kGearExchange, kBeehives},
    {'3', kMonsterShop, kLighthouse}, {'4', kLuckyHut, kWindmill},
    {'5', kSmithy, kCampfire},        {'6', kJobOffice, kHerringStall},
    {'7', kMoneyChanger, kFountain},  {'8', kTimberMerchant, kWindmill},
};
struct House {
    char letter;
    int house, plot;
    std::vector<int> jobs;  // first the owner, then the lodgers
};
inline const House kHouses[] = {
    {'b', kBakery, kPlot, {7}},
    {'c', kWeaponShop, kPlot, {9, 4}},
    {'h', kGeneralStore, kPlot, {5, 47}},
    {'l', kJoiner, kPlot, {3, 30}},
    {'d', kInn, kSmallPlot, {40}},
    {'a', kCottage, kSmallPlot, {2, 38}},
    {'e', kCottage, kSmallPlot, {13, 43}},
    {'f', kCottage, kSmallPlot, {13, 43}},
    {'i', kCottage, kPlot, {12, 44, 45}},
    {'k', kCottage, kLargePlot, {42, 42, 1, 46}},
    {'m', kMenagerie, kPlot, {12, 39}},
    {'u', kBeetleHouse, kPlot, {45}},
    {'x', kFishHouse, kPlot, {44}},
    {'q', kGallery, kPlot, {30}},
    {'s', kStudy, kSmallPlot, {39}},
    {'r', kPalace, kSmallPlot, {0}},
};
struct Post {
    int chip, job;
};
inline constexpr Post kPosts[] = {
    {kWatchtower, 13}, {kWatchtower, 43}, {kMine, 42}, {kMine, 42}, {kLaboratory, 39}};

}  // namespace game::town_plans
