/*
 * Goes through the tables of map chips, facilities, jobs, goods and skills and reports values that
 * break a rule of the game. CheckTowns builds a TownChecks on the sheets and calls Run, which
 * works through five independent groups of checks. Some rules test one record at a time; others
 * count over a whole table and report what is missing or too many. The loops go on after an error,
 * so one run can report many of them.
 */
#include "base/list_util.h"
#include "checker.h"
#include "checks.h"
#include "game/data/column.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_prize.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/mission_data.h"
#include "game/data/rank_data.h"
#include "game/data/skill_data.h"

// Checks the data for towns, people and goods.
namespace game {
namespace {

using Chip = MapChipData;

// The inheritance is private, so outside callers get the constructor and Run, but not the
// reporting helpers of Checker.
class TownChecks : Checker {
  public:
    using Checker::Checker;
    void Run() {
        Chips();
        Facilities();
        People();
        Goods();
        Skills();
    }

  private:
    void Chips();
    void Facilities();
    void People();
    void Goods();
    void Skills();
};

// Checks the map chips together with the facility data that belongs to them. The lambda `wrong`
// fixes table and id, so a rule names just the column and the reason.
void TownChecks::Chips() {
    bool hasHall = false;
    for (const Chip& chip : Data::mapChipData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::mapChipData, chip.id, column, text);
        };
        // −1 stands for a kind of related data that is not looked up here.
        int to = chip.relatedDataType == Chip::RELATED_DATA_FACILITY  ? DataTypes::Facility
                 : chip.relatedDataType == Chip::RELATED_DATA_TERRAIN ? DataTypes::Terrain
                                                                      : -1;
        if (to != -1) Exists(Data::mapChipData, chip.id, "relatedDataId", to, chip.relatedDataId);
        // Ground is terrain in the bottom layer. Three rules below depend on it, so terrain in
        // other layers may be larger or have other movement costs.
        bool isGround = chip.layer == Chip::LAYER_BOTTOM && chip.type == Chip::TYPE_TERRAIN;
        if (isGround && (chip.sizeWidth != 1 || chip.sizeHeight != 1))
            wrong("sizeWidth", "ground is one cell large");
        if (isGround && (chip.movementCost < 1 || chip.movementCost > 5))
            wrong("movementCost", "people walk on ground of 1 to 5");
        // Turning a chip of 2 x 1 cells would make it cover other cells. Bridges are exempt.
        if (chip.GetMaxDir() > 1 && chip.sizeWidth != chip.sizeHeight &&
            chip.type != Chip::TYPE_BRIDGE)
            wrong("rotation", "what can be turned has to be square");
        if (isGround && chip.category != Chip::CATEGORY_WATER &&
            !chip.Check(Chip::FLAG_WANDER_TARGET))
            wrong("flag", "nobody strolls or fights on ground without WANDER_TARGET");
        if (chip.type == Chip::TYPE_FURNITURE &&
            !chip.Check(Chip::FLAG_PLACABLE | Chip::FLAG_NO_DESTRUCT))
            wrong("flag", "who removes furniture without PLACABLE loses it: it needs NO_DESTRUCT");
        if (chip.category == Chip::CATEGORY_SIGNBOARD && chip.facilityData().validRange < 1)
            wrong("validRange", "visitors look around as far as the signpost tells");
        const FacilityData& facility = chip.facilityData();
        // Category −1 marks a slot to skip. A category above 0 needs a negative type, and category
        // 0 needs a type of 0 or more: category 2 with type 5 is reported, and so is category 0
        // with type −1.
        for (int i = 0; i < 3; i++)
            if ((facility.GetAroundEffectCategory(i) > 0) !=
                    (facility.GetAroundEffectType(i) < 0) &&
                facility.GetAroundEffectCategory(i) != -1)
                wrong("aroundEffectType1", "lessons name what they teach; all else has −1");
        if (facility.infiniteStock() && (chip.IsCraftable() || chip.group > 0))
            wrong("group", "what never runs out cannot be made, sold or won");
        if (chip.type == Chip::TYPE_HIDE && chip.facilityData().maxHp < 1)
            wrong("maxHp", "mist without HP cannot be cleared");
        if (chip.category != Chip::CATEGORY_TOWN_HALL) continue;
        const FacilityData& hall = chip.facilityData();
        // Each flag has its own Check, so a hall that lacks just one of the four is reported.
        bool founds = chip.Check(Chip::FLAG_PLACABLE) && chip.Check(Chip::FLAG_NO_CONSTRUCTION) &&
                      chip.Check(Chip::FLAG_OUT_TERRITORY_OK) && chip.Check(Chip::FLAG_INIT_FIND);
        if (!founds)
            wrong("flag",
                  "a town hall founds a town with all of PLACABLE NO_CONSTRUCTION "
                  "OUT_TERRITORY_OK INIT_FIND");
        if (hall.initNum < 1) wrong("initNum", "a new game needs a town hall");
        for (int cost : hall.minCosts)
            if (cost != 0) wrong("minCosts", "nobody could pay for the first town hall");
        if (chip.sizeWidth != 2 || chip.sizeHeight != 2) wrong("sizeWidth", "it is 2 x 2 cells");
        // Set even if the hall has errors: Missing is for a table without a town hall.
        hasHall = true;
    }
    if (!hasHall) Missing(Data::mapChipData, "a town hall");
}

void TownChecks::Facilities() {
    for (const FacilityData& facility : Data::facilityData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::facilityData, facility.id, column, text);
        };
        if (facility.maxCosts.size() < facility.minCosts.size())
            wrong("maxCosts", "shorter than minCosts");
        if (facility.maxLvupCosts.size() < facility.minLvupCosts.size())
            wrong("maxLvupCosts", "shorter than minLvupCosts");
        if (facility.recoveryRates.size() < 3) wrong("recoveryRates", "HP, MP and Energy");
        if (facility.prices.size() < 2) wrong("prices", "for customers and for the player");
        int kinds = 0;
        // Counts the materials that cost something: {0, 5, 3, 0} gives 2 and passes, {1, 5, 3}
        // gives 3 and is reported.
        for (int cost : facility.minCosts) kinds += cost > 0;
        if (kinds > 2) wrong("minCosts", "at most two kinds of material");
        if (facility.type == Chip::CATEGORY_WAREHOUSE)
            Exists(Data::facilityData, facility.id, "dataId", DataTypes::Warehouse,
                   facility.dataId);
        // The minimum and the maximum pair follow the same rule: with 60 seconds the capacity may
        // be 1 to 60000. A time of 0 leaves no valid capacity.
        if (facility.type == Chip::CATEGORY_STAMINA_PUMP)
            for (auto [capacity, seconds] :
                 {std::pair(facility.minProductCapacity, facility.minProductTimeSeconds),
                  std::pair(facility.maxProductCapacity, facility.maxProductTimeSeconds)})
                if (capacity < 1 || capacity > seconds * 1000)
                    wrong("minProductCapacity", "between 1 and 1000 a second");
        // With FLAG_NO_LVUP or without an item group there is no list to measure.
        if (facility.Check(FacilityData::FLAG_NO_LVUP) || facility.levelupItemGroupId == -1)
            continue;
        // An id without a group gives null and is passed over here; the size is compared just for
        // a group that exists.
        const ItemGroupData* group = Data::itemGroupData.Find(facility.levelupItemGroupId);
        if (group && group->items.size() < size_t(FacilityData::MAX_LEVEL))
            wrong("levelupItemGroupId", "needs a list for each of 100 levels");
    }
    for (const RankData& rank : Data::rankData) {
        // Ranks below 1 are exempt from both rules.
        if (rank.id < 1) continue;
        if (rank.staminaPumpCapacity < 1 ||
            rank.staminaPumpCapacity > rank.staminaProductTimeSeconds * 1000)
            Wrong(Data::rankData, rank.id, "staminaPumpCapacity", "between 1 and 1000 a second");
        if (rank.maxWarehouseNums.size() < 10)
            Wrong(Data::rankData, rank.id, "maxWarehouseNums", "one number for each of 10 kinds");
    }
}

void TownChecks::People() {
    int kings = 0;
    for (const JobData& job : Data::jobData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::jobData, job.id, column, text);
        };
        // The column name travels with its list, so one loop covers the four picture columns and
        // still names the right one.
        for (auto [column, pictures] :
             {std::pair("imgHeads", &job.imgHeads), std::pair("imgBodys", &job.imgBodys),
              std::pair("imgHands", &job.imgHands), std::pair("imgFoots", &job.imgFoots)})
            if (pictures->size() < 2) wrong(column, "one of a man and one of a woman");
        // The number of rows follows PARAM_IDS, one row for each parameter; the loop below then
        // asks for at least four numbers in each row.
        if (job.parameters.size() != std::size(JobData::PARAM_IDS))
            wrong("parameters", "13 rows, HP to Love");
        for (const Ints& row : job.parameters)
            if (row.size() < 4) wrong("parameters", "top level, needed experience, value, gain");
        if (job.saleCount > 0 && (job.rank < GachaPrize::RANK_D || job.rank > GachaPrize::RANK_A))
            wrong("saleCount", "the job office sells trades of rank D to A");
        // A true result adds 1. Several kings pass; just a count of 0 is an error.
        kings += job.isKing();
    }
    if (kings == 0) Missing(Data::jobData, "a KING");
    // Both groups need at least one job. The group is captured by value for the test that Some
    // receives.
    for (int group : {6, 11})
        Some(Data::jobData, fmt::format("one of group {}", group),
             [group](const JobData& job) { return job.group == group; });
}

void TownChecks::Goods() {
    int inBattle = 0;
    for (const ItemData& item : Data::itemData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::itemData, item.id, column, text);
        };
        bool ofTowns = item.category == ItemData::CATEGORY_ITEM || item.IsCoinItem();
        if (ofTowns && !item.IsRequiredSelectTownWhenGet())
            wrong("flag", "what towns store needs SELECT_TOWN_WHEN_GET");
        // The size is tested first, because prices[1] does not exist in a shorter list.
        if (item.prices.size() < 2)
            wrong("prices", "for customers and for the player");
        else if (item.category == ItemData::CATEGORY_ITEM && item.prices[1] < 1)
            wrong("prices", "the player pays at least 1");
        // The count goes up just for items with the flag, because && skips the increment
        // otherwise. The first four pass, and the fifth and later ones are reported.
        if (item.Check(ItemData::FLAG_BOSS_BATTLE_USEABLE) && ++inBattle > 4)
            wrong("flag", "the battle has room for four BOSS_BATTLE_USEABLE");
        if (item.type == ItemData::TYPE_REVIEW || item.type == ItemData::TYPE_SHARE)
            Exists(Data::itemData, item.id, "relatedDataId", DataTypes::Event, item.relatedDataId);
    }
    for (const EquipData& equip : Data::equipData) {
        if (equip.parameters.size() != std::size(JobData::PARAM_IDS))
            Wrong(Data::equipData, equip.id, "parameters", "13 rows, HP to Love");
        if (equip.Check(EquipData::FLAG_BUILD | EquipData::FLAG_TORCH |
                        EquipData::FLAG_FISHING_ROD | EquipData::FLAG_WASTELAND_RESTORING |
                        EquipData::FLAG_BUTTERFLY_NET) &&
            (equip.motion == 0 || equip.img == 0))
            Wrong(Data::equipData, equip.id, "motion", "a tool needs a motion and a picture");
    }
    for (const MissionData& mission : Data::missionData) {
        if (mission.condType == MissionData::TYPE_TOURIST)
            Wrong(Data::missionData, mission.id, "condType", "nobody counts visitors for errands");
        if (mission.condType == MissionData::TYPE_ITEM_GET && mission.condTarget == -1)
            Wrong(Data::missionData, mission.id, "condTarget",
                  "without one each copper coin counts, too");
        // What condTarget refers to depends on the kind of errand: a monster, a material or an
        // item. Other kinds give −1 and are not looked up.
        int to = mission.condType == MissionData::TYPE_MONSTAER_DEFEAT ? DataTypes::Monster
                 : mission.condType == MissionData::TYPE_MATERIAL_GET  ? DataTypes::Material
                 : mission.condType == MissionData::TYPE_ITEM_GET      ? DataTypes::Item
                                                                       : -1;
        if (to != -1) Exists(Data::missionData, mission.id, "condTarget", to, mission.condTarget);
    }
    // Relies on the types from GRASS to EGG being consecutive numbers. One material per type is
    // enough, but it must have two pictures or more itself; two materials with one picture each do
    // not count.
    for (int type = MaterialData::TYPE_GRASS; type <= MaterialData::TYPE_EGG; type++)
        Some(Data::materialData, fmt::format("one of type {}", type),
             [type](const MaterialData& material) {
                 return material.type == type && material.imgs.size() >= 2;
             });
}

// A skill without any effect could still be found, bought and learnt, so it is an error.
void TownChecks::Skills() {
    using S = SkillData;
    // Types that no rule of the game asks for. A skill of such a type is an error whatever its
    // other values are.
    constexpr int kNobodyAsks[] = {S::TYPE_COOK,
                                   S::TYPE_SMITH,
                                   S::TYPE_WATER_SPEED_UP,
                                   S::TYPE_EVATION_UP,
                                   S::TYPE_INDOOR_ACTIVITY_PRIORITY,
                                   S::TYPE_USE_OUTDOOR_FACILITY_PRIORITY,
                                   S::TYPE_WASTELAND_RESTORE_PRIORITY,
                                   S::TYPE_SCOUT_PRIORITY,
                                   S::TYPE_FARM_PRIORITY,
                                   S::TYPE_FULL_RECOVERY_BEFORE_DISPATCH};
    // Skills of these types need a range of at least 1; for other types the range is not looked
    // at.
    constexpr int kStrikesAround[] = {S::TYPE_MAGIC, S::TYPE_LONG_RANGE_ATTACK,
                                      S::TYPE_RANGE_ATTACK};
    for (const SkillData& skill : Data::skillData) {
        auto wrong = [&](std::string_view column, std::string_view text) {
            Wrong(Data::skillData, skill.id, column, text);
        };
        if (Contains(kNobodyAsks, skill.type)) wrong("type", "no rule asks for it");
        if (Contains(kStrikesAround, skill.type) && skill.range < 1)
            wrong("range", "it strikes nobody; 1 is the opponent alone");
        // −1 means that the skill needs no equipment, so monsters may have it.
        if (skill.requiredEquipType != -1 && skill.Check(S::FLAG_MONSTER_EQUIPPABLE))
            wrong("flag", "monsters hold no weapon: MONSTER_EQUIPPABLE is for what needs none");
    }
}

}  // namespace

void CheckTowns(Sheets& sheets) { TownChecks(sheets).Run(); }

}  // namespace game
