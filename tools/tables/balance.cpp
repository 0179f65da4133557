/*
 * Prints four tables, for buildings, houses, trades and goods, to standard output. The constructor
 * reads from the sheets what a point of each material is worth, and this map turns costs, crops
 * and gathered loads into copper. The tables combine it with estimates of a day's work, and Days
 * divides a cost by the daily gain. Records come from the shared Data tables, which have to be
 * loaded before PrintBalance is called; the sheets supply the names.
 */
#include <algorithm>
#include <map>

#include "game/data/collection_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/terrain_data.h"
#include "print.h"
#include "sheets.h"

// Prints the prices of things and the time until they pay for themselves, in copper and days of the
// game. This is an estimate for game designers: it knows the rules for work, but not the distances
// that people walk.
namespace game {
namespace {

// Four of 24 hours in a day of 300 seconds are the 50 seconds of kCraft.
constexpr double kDay = 300, kAwake = 175, kCraft = 50;  // in seconds of real time
constexpr double kWalk = 24;                             // to the place and back with a load
constexpr double kSwing = 0.95;                          // time between two strokes

class Balance {
  public:
    explicit Balance(const Sheets& sheets) : sheets_(sheets) {
        // Relies on the materials having consecutive numbers from Grass to MagicStone. Each needs
        // its own "copper_" number in the sheets.
        for (int type = Param::Grass; type <= Param::MagicStone; type++)
            worth_[type] = sheets.Number("copper_" + ParamName(type));
    }
    void Buildings() const;
    void Houses() const;
    void People() const;
    void Goods() const;

  private:
    // The index in points is the material. A list may be shorter than the range of materials;
    // those beyond its end count as zero.
    double Worth(const Ints& points) const {
        double copper = 0;
        for (auto [type, worth] : worth_)
            if (size_t(type) < points.size()) copper += points[type] * worth;
        return copper;
    }
    // The amount that one person brings home in a day from this kind of ground.
    double Gathered(const TerrainData& terrain, int gathering) const {
        // A load is the mean worth of the kinds found here times the mean number of drops. With
        // worths of 2 and 4, 1 to 3 drops and a full rate, it is 3 × 2 = 6 copper. At 100 hp and
        // gathering 30 a trip takes 4 strokes, so 3.8 + 24 = 27.8 seconds, and 175 seconds awake
        // bring about 37.8 copper.
        double points = 0, kinds = 0;
        for (auto [type, worth] : worth_)
            if (size_t(type) < terrain.materialPoints.size() && terrain.materialPoints[type] > 0)
                points += terrain.materialPoints[type] * worth, kinds++;
        // Ground without materials would otherwise divide by zero.
        if (kinds == 0) return 0;
        // A part of a stroke costs a whole one, hence the rounding up. A gathering value below 1
        // counts as 1.
        double strokes = std::ceil(double(terrain.hp) / std::max(gathering, 1));
        // The drop rate is in thousandths, so 1000 means that the load always drops.
        double load = points / kinds * (terrain.minDropNum + terrain.maxDropNum) / 2 *
                      terrain.materialDropRate / 1000;
        return load * kAwake / (strokes * kSwing + kWalk);
    }
    // A worker without the skill needs twice the time and works four hours a day.
    static double PiecesPerDay(const ICraft& craft) {
        // A piece of 10 seconds takes 20, so 50 seconds of work make 2.5 pieces. A time of 0
        // counts as 1 second to avoid dividing by zero.
        return kCraft / (2.0 * std::max(craft.CraftTimeSec(), 1));
    }
    // Income from sales to customers; the cost of materials is not deducted. The parameter is
    // generic because items, equipment, skills and chips have record types of their own.
    static double PerDay(auto& record) {
        return PiecesPerDay(record) * record.GetPrice(SellTarget::Customer);
    }
    // Without a gain the cost is never earned back, so a dash is shown and nothing is divided by
    // zero.
    static std::string Days(double cost, double gain) {
        return gain > 0 ? fmt::format("{:.1f}", cost / gain) : "-";
    }
    // The pointer belongs to a string held by the origin, so it is for immediate printing. A
    // record without an origin gets an empty name.
    const char* Name(int dataType, int id) const {
        const Origin* origin = sheets_.OriginOf(dataType, id);
        return origin ? origin->name.c_str() : "";
    }

    const Sheets& sheets_;
    std::map<int, double> worth_;  // of one point of material, in copper
};

void Balance::Buildings() const {
    fmt::print("{:<24}{:>8}{:>9}{:>9}{:>8}   {:<20}{:>8}\n", "BUILDING", "copper", "at 10", "at 99",
               "build s", "gives in a day", "days");
    for (const MapChipData& chip : Data::mapChipData) {
        const FacilityData& facility = chip.facilityData();
        // Leaves out chips that players cannot place and those whose lowest cost is worth nothing.
        if (!chip.Check(MapChipData::FLAG_PLACABLE) || Worth(facility.minCosts) == 0) continue;
        auto cost = [&](int rank) {
            // One slot for each number up to MagicStone, so that a cost type can serve as index. A
            // building has up to two cost types, and unused slots stay zero.
            Ints points(Param::MagicStone + 1);
            if (facility.costTypeNum() > 0)
                points[facility.GetFirstCostType()] = facility.GetCost(0, rank);
            if (facility.costTypeNum() > 1)
                points[facility.GetSecondCostType()] = facility.GetCost(1, rank);
            return Worth(points);
        };
        double gain = 0;
        std::string gives;
        if (chip.category == MapChipData::CATEGORY_FARM) {
            // Follows the crop from stage to stage until natureId is -1; the last one is what gets
            // harvested. The limit of 10 ends the loop even if the stages form a circle.
            int stages = 0;
            const TerrainData* crop = &chip.terrainData();
            while (crop->natureId != -1 && ++stages < 10)
                crop = &Data::terrainData.Get(crop->natureId);
            // Each stage is taken as one day, so the harvest is spread over them: a worth of 30
            // with 1 to 3 drops after 2 stages gives 30 × 4 / 2 / 2 = 30 a day. A crop without
            // further stages counts as one day.
            gain = Worth(crop->materialPoints) * (crop->minDropNum + crop->maxDropNum) / 2 /
                   std::max(stages, 1);
            gives = fmt::format("{:.1f} copper a cell", gain);
        } else if (chip.category == MapChipData::CATEGORY_MINE) {
            // The yield of one trip times the trips in the waking hours: effect 5, worth 2 and 46
            // seconds of work give 10 × 175 / 70 = 25 copper. The facility's dataId has to be a
            // material, or at throws.
            gain = facility.GetWorkEffect(0) * worth_.at(facility.dataId) * kAwake /
                   (facility.GetWorkTimeSeconds(0) + kWalk);
            gives = fmt::format("{:.1f} copper a miner", gain);
        } else if (facility.GetProductTimeMillis(0) > 0) {
            // Uses the whole day, not the waking hours, in milliseconds like the production time.
            // Energy has no worth in copper, so gain stays 0 and the last column shows a dash.
            gives = fmt::format("{:.0f} energy", facility.GetProductCapacity(0) * kDay * 1000 /
                                                     double(facility.GetProductTimeMillis(0)));
        } else {
            for (auto [id, value] : facility.GetAvailableBonusParams(1, 0))
                gives += fmt::format("{} {} ", ParamName(id), value);
        }
        // The heading promises seconds, so constructionTime counts twentieths: 200 is shown as 10.
        // The days are those for the cost at rank 1.
        fmt::print("{:<24}{:>8.0f}{:>9.0f}{:>9.0f}{:>8}   {:<20}{:>8}\n",
                   Name(DataTypes::MapChip, chip.id), cost(1), cost(10), cost(99),
                   facility.constructionTime / 20, gives, Days(cost(1), gain));
    }
}

// The income of a shop is estimated from the first things that its owner can make.
void Balance::Houses() const {
    fmt::print("\n{:<24}{:>8}   {:<20}{:>8}\n", "HOUSE", "copper", "gives in a day", "days");
    for (const HouseData& house : Data::houseData) {
        double gain = 0;
        // Raises gain to the best daily income among craftable records that need a studio level of
        // at most 1 and pass the test. If none fits, gain stays 0 and the house shows no income.
        auto best = [&](auto& table, auto fits) {
            for (auto& record : table)
                if (record.IsCraftable() && record.CraftTermStudioLevel() <= 1 && fits(record))
                    gain = std::max(gain, PerDay(record));
        };
        if (house.Check(HouseData::FLAG_CRAFTABLE)) switch (house.craftCategory) {
                case HouseData::CRAFT_CATEGORY_EQUIP:
                    best(Data::equipData,
                         [&](const EquipData& equip) { return equip.category == house.craftType; });
                    break;
                case HouseData::CRAFT_CATEGORY_ITEM:
                    // Splits the items in two: a food house gets the cooked goods, and a house of
                    // any other craft type gets all the rest.
                    best(Data::itemData, [&](const ItemData& item) {
                        return item.Check(ItemData::FLAG_COOKED_GOODS) ==
                               (house.craftType == HouseData::CRAFT_TYPE_FOOD);
                    });
                    break;
                case HouseData::CRAFT_CATEGORY_SKILL:
                    best(Data::skillData, [](const SkillData&) { return true; });
                    break;
                case HouseData::CRAFT_CATEGORY_FURNITURE:
                    best(Data::mapChipData, [](const MapChipData&) { return true; });
                    break;
            }
        fmt::print("{:<24}{:>8.0f}   {:<20}{:>8}\n", Name(DataTypes::House, house.id),
                   Worth(house.costs), gain > 0 ? fmt::format("{:.1f} copper", gain) : "",
                   Days(Worth(house.costs), gain));
    }
}

void Balance::People() const {
    // The first ground in the cache serves for all trades, so their figures can be compared. An
    // empty cache gives the null record instead of an access past its end.
    const TerrainData& grass = DataCache::groundData().empty()
                                   ? TerrainData::nullData()
                                   : DataCache::groundData()[0]->terrainData();
    fmt::print("\n{:<24}{:>5}{:>8}{:>9}{:>9}{:>9}{:>9}{:>8}\n", "TRADE", "rank", "copper",
               "gathers", "at lv 20", "fights", "at lv 20", "days");
    for (const JobData& job : Data::jobData) {
        if (job.type != JobData::TYPE_RESIDENT) continue;
        // Level 1 is the initial value itself: 10 with a raise of 2 is 10 + 2 × 19 = 48 at level
        // 20.
        auto at = [&](int id, int level) {
            return job.GetParamInitValue(id) + job.GetParamRaiseValue(id) * (level - 1);
        };
        // A rough score in which ten points of HP weigh as much as one of attack: 20 attack, 10
        // defense and 100 HP make 40.
        auto fights = [&](int level) {
            return at(Param::Attack, level) + at(Param::Defense, level) + at(Param::HP, level) / 10;
        };
        // Only trades that can restock earn here, so the others show 0 and a dash. The column for
        // level 20 does not ask this and is filled for every trade.
        double gain = job.canRestock() ? Gathered(grass, at(Param::Gathering, 1)) : 0;
        fmt::print("{:<24}{:>5}{:>8}{:>9.1f}{:>9.1f}{:>9}{:>9}{:>8}\n",
                   Name(DataTypes::Job, job.id), job.jobRank(), job.restockCopperCoinCost, gain,
                   Gathered(grass, at(Param::Gathering, 20)), fights(1), fights(20),
                   Days(job.restockCopperCoinCost, gain));
    }
}

void Balance::Goods() const {
    fmt::print("\n{:<24}{:>8}{:>8}{:>9}{:>9}{:>9}{:>10}{:>8}\n", "GOODS", "studio", "wits",
               "seconds", "a day", "price", "copper/day", "in shop");
    // The data type has to match the table, because the name is looked up by type and id.
    auto goods = [&](auto& table, int dataType) {
        for (auto& record : table) {
            if (!record.IsCraftable()) continue;
            fmt::print("{:<24}{:>8}{:>8}{:>9}{:>9.2f}{:>9}{:>10.1f}{:>8}\n",
                       Name(dataType, record.id), record.CraftTermStudioLevel(),
                       record.CraftTermIntelligence(), record.CraftTimeSec(), PiecesPerDay(record),
                       record.GetPrice(SellTarget::Customer), PerDay(record),
                       record.GetPrice(SellTarget::User));
        }
    };
    goods(Data::itemData, DataTypes::Item);
    goods(Data::equipData, DataTypes::Equip);
    goods(Data::skillData, DataTypes::Skill);
    goods(Data::mapChipData, DataTypes::MapChip);
}

}  // namespace

// The order of the calls is the order of the output; each table after the first begins with an
// empty line.
void PrintBalance(const Sheets& sheets) {
    Balance balance(sheets);
    balance.Buildings();
    balance.Houses();
    balance.People();
    balance.Goods();
}

}  // namespace game
