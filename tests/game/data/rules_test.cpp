/*
 * Checks the arithmetic of single records and of Parameter without a world: prices, growth, locks,
 * dates, coins and points. Most records are filled in by hand with small numbers, and NewGame
 * prepares their state from these fields where it is needed. Equipment and arena points also look
 * into tables, so Data::Load puts rows there first. The expected values cover the ends of each
 * range and what lies beyond them.
 */
#include <doctest/doctest.h>

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/research_data.h"

using namespace game;

TEST_CASE("a building costs two kinds of material, and the price grows with its level") {
    FacilityData facility;
    // The first two nonzero entries count: 50 at index 1 and 20 at index 3. The 10 at index 4 is
    // ignored. GetCost takes the place among these two, not the index, so GetCost(1, 99) is about
    // the entry at index 3.
    facility.minCosts = {0, 50, 0, 20, 10};
    facility.maxCosts = {0, 500, 0, 200, 100};
    facility.NewGame();
    CHECK(facility.costTypeNum() == 2);
    CHECK(facility.GetFirstCostType() == 1);
    CHECK(facility.GetSecondCostType() == 3);
    CHECK(facility.GetCost(0, 1) == 50);
    CHECK(facility.GetCost(1, 99) == 200);
    CHECK(facility.GetCost(1, 200) == 200);

    struct Curve {
        int min, max, level, value;
    };
    // The values follow min + (max - min) * (level - 1) / 99, cut to an integer, with the level
    // kept in 1 to 100. Level 50 gives 10 + 990 * 49 / 99 = 500. For 693 and level 8 the exact
    // result is 49, but with floats it falls just below and becomes 48. The last row falls: 100 -
    // 49.49 is cut to 50.
    for (auto [min, max, level, value] : {Curve{10, 1000, 1, 10},
                                          {10, 1000, 50, 500},
                                          {10, 1000, 150, 1000},
                                          {10, 1000, 0, 10},
                                          {0, 693, 8, 48},  // the result of single precision
                                          {100, 0, 50, 50}}) {
        CAPTURE(max);
        CAPTURE(level);
        CHECK(FacilityData::EasingByLevel(min, max, level) == value);
    }

    // One step is left from 99, and the next call reports that nothing happened.
    facility.level = 99;
    CHECK(facility.Levelup());
    CHECK_FALSE(facility.Levelup());
    // 997 + 5 would be 1002; the stock stops at 999.
    facility.SetStock(997);
    facility.AddStock(5);
    CHECK(facility.stock() == 999);

    // Facing 1 or 3, the two offsets change places, so X comes from offsetZ and Z from offsetX.
    // The second argument decides the sign: 1 makes it negative here, 0 and 2 leave it.
    facility.offsetX = 3, facility.offsetZ = 5;
    CHECK(facility.GetOffsetX(3, 0) == 5);
    CHECK(facility.GetOffsetX(3, 1) == -5);
    CHECK(facility.GetOffsetZ(1, 1) == -3);
    CHECK(facility.GetOffsetZ(1, 2) == 3);
}

TEST_CASE("values of monsters grow from level 1 to 100, and then to 1000") {
    MonsterData monster;
    // The three numbers belong to the levels 1, 100 and 1000, with straight lines between them.
    // Level 50 gives 10 + 198 * 49 / 99 = 108, and level 550 gives 208 + 900 * 450 / 900 = 658.
    // Levels outside 1 to 1000 take the nearest end.
    monster.parameters = Ints2(7, {10, 208, 1108});
    monster.exps = Ints(13);
    monster.exps[3] = 5;
    for (auto [level, value] : {std::pair(0, 10),
                                {1, 10},
                                {50, 108},
                                {100, 208},
                                {550, 658},
                                {1000, 1108},
                                {5000, 1108}}) {
        CAPTURE(level);
        CHECK(monster.GetParameter(Param::HP, level) == value);
    }
    CHECK(monster.GetExp(Param::Attack, 7) == 10);
}

TEST_CASE("equipment gains levels up to its next lock") {
    // AddExpAndLevelup needs the experience for each level from this table, so it is loaded first.
    // With these rows and a rate of 100, a level takes 10 points.
    Data::Load(Data::expData, [] {
        std::string rows;
        for (int id = 0; id < 100; id++) rows += std::to_string(id) + "\t0\t10\t60\n";
        return rows;
    }());
    EquipData equip;
    equip.expRate = 100;
    equip.parameters = Ints2(13, {2, 1});
    equip.NewGame();
    CHECK(equip.maxLevel() == 5);
    CHECK_FALSE(equip.AddExpAndLevelup(9));
    CHECK(equip.exp() == 9);
    CHECK(equip.AddExpAndLevelup(1));
    CHECK(equip.level() == 2);
    // Far more than the way to level 5 needs. The rest is thrown away at the lock, so exp is 0,
    // and more experience has no effect until OpenLock raises the limit to 10.
    CHECK(equip.AddExpAndLevelup(1000));
    CHECK(equip.level() == 5);
    CHECK(equip.exp() == 0);
    CHECK(equip.IsGrowLock());
    CHECK_FALSE(equip.AddExpAndLevelup(1000));
    equip.OpenLock();
    CHECK(equip.maxLevel() == 10);
    // Level 0 stands for the current level, 5: base 2 plus 1 for each of the 4 levels gained. Coin
    // is no parameter of equipment and gives 0.
    CHECK(equip.GetParamValue(Param::Attack, 0) == 2 + 4);
    CHECK(equip.GetParamValue(Param::Coin, 0) == 0);
}

TEST_CASE("research needs two kinds of material and the time for its level") {
    ResearchData research;
    research.minCosts = {0, 50, 0, 20, 10};
    research.maxCosts = {0, 500, 0, 200, 100};
    research.minLevel = 1, research.maxLevel = 10;
    research.minTimeSeconds = 600, research.maxTimeSeconds = 60;
    research.NewGame();
    CHECK(research.costTypeNum() == 2);
    // The same costs as for the building, but the types are numbered one higher than their index:
    // index 1 is type 2 and index 3 is type 4.
    CHECK(research.GetFirstCostType() == 2);
    CHECK(research.GetSecondCostType() == 4);
    CHECK(research.GetTimeSeconds() == 600);
    // LevelUp returns false at maxLevel, which ends the loop. The time shrinks from 600 to 60
    // seconds meanwhile, while the cost grows to its maximum.
    while (research.LevelUp()) {
    }
    CHECK(research.level() == 10);
    CHECK(research.GetTimeSeconds() == 60);
    CHECK(research.GetCost(0) == 500);
}

TEST_CASE("a lottery runs on its days, also if these include the end of the year") {
    struct Window {
        int from[2], to[2];
        std::vector<std::array<int, 2>> in, out;
    };
    // The first window starts later in the year than it ends, so it runs across New Year. In the
    // second, April 10 is out although 10 lies between the days 5 and 20. In the third, April 1
    // and 30 are in although neither day fits both ends: month and day have to be compared
    // together.
    for (const Window& window :
         {Window{{12, 20},
                 {1, 10},
                 {{12, 20}, {12, 31}, {1, 1}, {1, 10}},
                 {{12, 19}, {1, 11}, {3, 1}}},
          Window{{3, 5}, {3, 20}, {{3, 5}, {3, 20}}, {{3, 4}, {3, 21}, {4, 10}}},
          Window{{3, 25}, {5, 5}, {{3, 25}, {4, 1}, {4, 30}, {5, 5}}, {{3, 24}, {5, 6}}}}) {
        GachaItemData gacha;
        gacha.startMonth = window.from[0], gacha.startDate = window.from[1];
        gacha.finishMonth = window.to[0], gacha.finishDate = window.to[1];
        for (auto [month, day] : window.in) CHECK(gacha.IsDuring(month, day));
        for (auto [month, day] : window.out) CHECK_FALSE(gacha.IsDuring(month, day));
    }
    GachaItemData gacha;
    // Rows end with <br> and cells with a comma; spaces and line breaks do not matter. "n/a" means
    // an empty table. A <br> after the last row opens another, empty row, which NewGame refuses.
    gacha.groupRateTable = "1, 300<br>\n2,500";
    gacha.groupSRankExtraRate = " n/a ";
    gacha.NewGame();
    CHECK(gacha.GroupRateTable() == Ints2{{1, 300}, {2, 500}});
    CHECK(gacha.GroupSRankExtraRateTable().empty());
    gacha.groupRateTable = "1,300<br>";
    CHECK_THROWS(gacha.NewGame());
}

TEST_CASE("conversion of coins") {
    // 25 copper make a silver coin and 25 silver a gold one, so gold is worth 625 copper. 626
    // copper are one gold coin and a bit: 2 if rounded up with true, 1 if not.
    CHECK(ItemData::ExchangeGoldCoin(ItemData::Copper, 626, true) == 2);
    CHECK(ItemData::ExchangeGoldCoin(ItemData::Copper, 626, false) == 1);
    CHECK(ItemData::ExchangeSilverCoin(ItemData::Gold, 3, false) == 75);
    CHECK(ItemData::ExchangeCopperCoin(ItemData::Silver, 4, true) == 100);
}

TEST_CASE("points for an arena match depend on the difference of the ranks") {
    // The one row loaded is for rank 3, so the calls below have to ask for that rank. A win brings
    // 24 against rank 10, 10 against rank 1 and 35 against rank 40, so the gain does not keep pace
    // with the distance.
    Data::Load(Data::pvPBattleData, "3\tThird\t200\t100\t10\t15\t0\n");
    CHECK(PvPBattleData::GetExp(true, 3, 10) == 24);
    CHECK(PvPBattleData::GetExp(false, 3, 10) == -1);
    CHECK(PvPBattleData::GetExp(true, 3, 1) == 10);
    CHECK(PvPBattleData::GetExp(true, 3, 40) == 35);
    CHECK(PvPBattleData::GetRate(3, 50) == 25);
    CHECK(PvPBattleData::GetRate(3, -30) == -30);
}

TEST_CASE("a parameter returns what does not fit") {
    Parameter hp(Param::HP, 90, 100, 3, 5, 0, 10);
    // Add and Sub return the part that did not fit: 90 + 50 stops at 100 and gives back 40.
    // AddLevel is the opposite and returns the levels really gained, 2 from level 3 to the maximum
    // of 5.
    CHECK(hp.Add(50) == 40);
    CHECK(hp.value() == 100);
    CHECK(hp.Sub(130) == 30);
    CHECK(hp.value() == 0);
    CHECK(hp.AddLevel(5) == 2);
    CHECK(hp.AddLevel(5) == 0);
    // Without a limit the range of int is still the end: 10 of the 30 fit, and the sum must not
    // overflow.
    Parameter purse(Param::CopperCoin, INT_MAX - 10, Parameter::NO_LIMIT, 0, 0, 0, 0);
    CHECK(purse.Add(30) == 20);
    CHECK(purse.value() == INT_MAX);
    Parameter open(Param::Stamina, 7, Parameter::NO_LIMIT, 0, 0, 0, 0);
    // The extra maximum takes the place of NO_LIMIT instead of being added to it. The rate is 0
    // here, although the parameter was made with 7.
    open.SetExtraMaxValue(5);
    CHECK(open.maxValue() == 5);
    CHECK(open.rate() == 0);
    CHECK(Param::GetMatchsParams(-1).empty());
    CHECK(Param::GetMatchsParams(45).empty());
}
