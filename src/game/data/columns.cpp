/*
 * Describes the tables of the game as lists of Column entries, which pair the name of a column
 * with the field it fills and the meaning of its numbers. The helpers at the top build these
 * parts: Of turns a field of a record into the pointer type that Column can hold, and Values,
 * Bits, One, To, RowsOf and By make the Meaning. The macros C and TABLE combine them into one
 * specialization of ColumnsOf per record type. Nothing here reads or changes a record; a caller
 * picks the list by the type of the record and walks through it.
 */
#include "game/data/column.h"

#include "game/common/currency.h"
#include "game/data/area_data.h"
#include "game/data/balloon_data.h"
#include "game/data/campaign_data.h"
#include "game/data/chara_data.h"
#include "game/data/collection_data.h"
#include "game/data/dungeon_data.h"
#include "game/data/egg_data.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/event_message_data.h"
#include "game/data/exchange_data.h"
#include "game/data/exp_data.h"
#include "game/data/facility_data.h"
#include "game/data/gacha_data.h"
#include "game/data/guerrilla_data.h"
#include "game/data/hints_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/item_group_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/manual_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/material_shop_data.h"
#include "game/data/mission_data.h"
#include "game/data/monster_data.h"
#include "game/data/name_data.h"
#include "game/data/param.h"
#include "game/data/pvp_battle_data.h"
#include "game/data/rank_data.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/skill_data.h"
#include "game/data/slot_data.h"
#include "game/data/special_boss_data.h"
#include "game/data/string_data.h"
#include "game/data/survey_data.h"
#include "game/data/talk_data.h"
#include "game/data/terrain_data.h"
#include "game/data/treasure_data.h"
#include "game/data/trophy_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "game/data/vehicle_data.h"
#include "game/data/wall_data.h"
#include "game/data/warehouse_data.h"

// The columns of all 49 tables, each in the order of its file.
namespace game {
namespace {

// A field of R. It may belong to another base class than BaseData
template <class R, class Owner, class T>
constexpr Column::Field Of(T Owner::*field) {
    // &R::column has the type of the class that declares the field, so for an inherited field
    // Owner is not R. Going to R first is an implicit conversion that works for a field of any
    // unambiguous base. Without this step a field from a second base could not get to BaseData,
    // because the two classes are unrelated. CollectionData shows the case: craftTimeSeconds comes
    // from neither CollectionData itself nor BaseData, yet it stands in the same list as id.
    T R::*own = field;
    // From here on the type no longer tells which record the field belongs to. The pointer may
    // only be used on a BaseData that really is an R; on a record of another table the access is
    // undefined. T also has to be one of the types in Column::Field, so a field of type int64_t
    // doesn't compile.
    return static_cast<T BaseData::*>(own);
}

// For a cell that holds the number of exactly one enumerator of E. A 2 in initState of AreaData
// means STATE_CLOSED, since that enum counts up from 0.
template <class E>
constexpr Meaning Values() {
    // dataType stays -1, because the number is not the id of a record.
    return {Meaning::Value, -1, ValueNames<E>(), {}};
}
// For a cell that holds any combination of flags. The parameter first is the bit of E at which the
// column begins, for an enum that is too wide for one int. BalloonData needs it: flag covers
// BalloonFlags from bit 0, and flag2 passes 32, so its lowest bit is bit 32 of the enum.
template <class E, size_t first = 0>
constexpr Meaning Bits() {
    return {Meaning::Bits, -1, BitNames<E, first>(), {}};
}
// Does the same as Values, but with a list given by the caller. It serves numbers that have no
// enum of their own here, such as kMotions and kTabs, and columns that allow only a part of an
// enum, such as kStores. The Meaning only refers to the names, so the list has to live as long as
// the tables do.
constexpr Meaning One(std::span<const NamedValue> names) { return {Meaning::Value, -1, names, {}}; }
// For ids of records in one fixed table. Where another column decides which table is meant, this
// can't express it, so such ids stay plain numbers: relatedDataId of MapChipData depends on
// relatedDataType, and dropDataId of MonsterData on dropDataType. In an array each number is an
// id, as in the skills of JobData.
constexpr Meaning To(int dataType) { return {Meaning::Record, dataType, {}, {}}; }
// For rows that start with an id and go on with other numbers. In a row {12, 3, 50} of the items
// of ItemGroupData, 12 is the id of an item, while 3 and 50 are not taken as ids. With To instead,
// they would be looked up as items too.
constexpr Meaning RowsOf(int dataType) { return {Meaning::First, dataType, {}, {}}; }
// Conditions and actions share the names of Script::Type, so only the kind tells them apart. A
// column that is tested gets this one, like clearTerm of CampaignData.
constexpr Meaning kTerm{Meaning::Term, -1, ValueNames<Script::Type>(), {}};
// For columns whose lines are carried out, like bonusScript of CampaignData.
constexpr Meaning kCommand{Meaning::Command, -1, ValueNames<Script::Type>(), {}};

// An array with one item for each of these names.
constexpr Meaning By(std::span<const NamedValue> places) {
    // The numbers themselves are plain amounts, so the kind stays Plain and the names go into
    // places, not into names. The name is found by position: in the parameters of MonsterData,
    // {120, 0, 35} means HP 120, MP 0 and Attack 35.
    return {Meaning::Plain, -1, {}, places};
}
// The slices below use enumerators of Param::Id as positions in this list. That works only while
// the names are in the order of their values, start at 0 and have no gaps.
constexpr auto kParams = ValueNames<Param::Id>();
// The 13 stats that begin with HP. Arrays labelled with it start at HP as well, so their item 0 is
// HP and not the parameter with id 0. The length is a fixed number: a stat added to the enum
// within this range pushes the last one out unless 13 grows too.
constexpr auto kStats = kParams.subspan(Param::HP, 13);
// Ends with MagicStone itself; the + 1 turns the last id into a count. If the last id is 5, the
// slice needs 6 names, for 0 to 5. Costs of facilities, houses and areas use this list, and as it
// starts at 0, the position in the array equals the Param::Id.
constexpr auto kPoints = kParams.subspan(0, Param::MagicStone + 1);
// Costs of research have only these 5 items, beginning with Grass. Their positions differ from
// those of kPoints unless Grass is 0, so an index for one kind of cost can't simply be used for
// the other.
constexpr auto kResearchPoints = kParams.subspan(Param::Grass, 5);
// Starts at 0 like kPoints, but ends with Egg. It is used in two ways: as positions in
// maxWarehouseNums of RankData, and as the allowed values of a single number, such as materialType
// of WarehouseData.
constexpr auto kStores = kParams.subspan(0, Param::Egg + 1);
// Only the first two targets have a place in the arrays of prices; any further value of SellTarget
// has no name there.
constexpr auto kTargets = ValueNames<SellTarget>().first(2);
// Cut after TYPE_ACCESSORY, because equipAffinity of JobGroupData has one item for each type up to
// this one. The + 1 includes the accessory itself.
constexpr auto kEquipTypes = ValueNames<EquipData::Type>().first(EquipData::TYPE_ACCESSORY + 1);
// Monsters have their own short list of 7 stats, while people use the 13 of kStats. MonsterData
// contains both: parameters follows this list and exps follows kStats. The same position in the
// two arrays therefore doesn't have to mean the same stat.
constexpr NamedValue kMonsterStats[] = {{"HP", 0},       {"MP", 1},      {"Attack", 2},
                                        {"Defense", 3},  {"Agility", 4}, {"Luck", 5},
                                        {"Dexterity", 6}};
// Values of the column tab in MapChipData. They have no enum here, so the numbers are written next
// to the names.
constexpr NamedValue kTabs[] = {{"LAND", 0}, {"STORES", 1}, {"WORKS", 2}, {"INDOORS", 3}};
// Movements of people; the numbers are ids of animations.
constexpr NamedValue kMotions[] = {{"WAIT", 3},  {"SWING", 4},  {"SLEEP", 6},
                                   {"HAND", 23}, {"SIT", 28},   {"BATH", 34},
                                   {"TALK", 35}, {"LEVEL", 37}, {"FISH", 39}};
// For a cell that names one stat. A slice keeps the number stored with each name, so the cell
// holds the Param::Id and not the position within kStats.
constexpr Meaning kAbility = One(kStats);
// Shared by the three effects that a facility can have on its surroundings. Each of them takes
// four columns in FacilityData: category, type, minimum and maximum.
constexpr Meaning kEffects = Values<FacilityAroundEffect::Kind>();
// Sizes of a plot, used as positions. In capacity of HouseData, {1, 2, 4, 6} gives 2 for a plot of
// size M.
constexpr NamedValue kPlots[] = {{"S", 0}, {"M", 1}, {"L", 2}, {"XL", 3}};

}  // namespace

// clang-format off
#define C(column, ...) { #column, Of<R>(&R::column) __VA_OPT__(,) __VA_ARGS__ }
// Defines ColumnsOf for one type of record. The list contains commas, so it has to arrive as
// __VA_ARGS__; a single parameter would end at the first of them. The name R exists for C, which
// takes the address of &R::column and can thus be written the same way in each table. The array is
// static because the function returns only a span: it is built at the first call and stays valid
// until the program ends. A record type without a TABLE has no definition of ColumnsOf, which
// shows up when linking.
#define TABLE(record, ...)                               \
    template <>                                          \
    std::span<const Column> ColumnsOf<record>() {        \
        using R = record;                                \
        static const Column columns[] = __VA_ARGS__;     \
        return columns;                                  \
    }

// In each list from here on, an entry has to stay at the place its column has in the file. C uses
// the name of the field as the name of the column. Where these differ, the entry is written out,
// like "jobRank" in JobData, which fills rank. A column without a field still needs its entry:
// "level" in ExpData has an empty one, so its cell is skipped and exp stays the third column. If C
// gets no second argument, the meaning is Plain, and the numbers are taken as they are.
TABLE(SkillData, {
    C(id), C(name), C(category, Values<R::Category>()), C(type, Values<R::Type>()), C(value),
    C(count), C(shootingRange), C(searchingRange), C(range), C(minMp), C(maxMp),
    C(motion, One(kMotions)), C(requiredEquipType, Values<EquipData::Type>()), C(res), C(img),
    C(seb), C(impactImg), C(impactSeb), C(iconU), C(iconV),
    C(currency, Values<AppData::Currency>()), C(prices, By(kTargets)), C(copperCoinExchangeRateNum),
    C(craftTermStudioLevel), C(craftTermIntelligence), C(craftTimeSeconds), C(explain),
    C(flag, Bits<R::Flag>())
})

#define TEXT_GACHA {                                                                  \
    C(id), C(startMonth), C(startDate), C(finishMonth), C(finishDate), C(explain),    \
    C(groupRateTable), C(rankRates), C(groupSRankExtraRate)                           \
}
TABLE(GachaFriendData, TEXT_GACHA)
TABLE(GachaItemData, TEXT_GACHA)
TABLE(GachaEquipData, TEXT_GACHA)
TABLE(GachaChipData, TEXT_GACHA)

TABLE(GuerrillaData, {
    C(id), C(date), C(hour), C(terrain)
})

TABLE(PvPBattleData, {
    C(id), C(title), C(levelUpBorder), C(levelDownBorder), C(plusPointBase), C(minusPointBase),
    C(bonusItem, kCommand)
})

TABLE(HintsData, {
    C(id), C(text), C(rate), C(flag, Bits<R::Flag>())
})

TABLE(SurveyData, {
    C(id), C(name), C(res), C(img), C(imgU), C(imgV), C(maxEarnableRewardCount), C(rewardType),
    C(rewardTreasureId, To(DataTypes::Treasure)), C(minCost), C(maxCost), C(minHearts),
    C(maxHearts), C(minSuccessRate), C(maxSuccessRate), C(jobGroupId, To(DataTypes::JobGroup)),
    C(minAdditionTimeSeconds), C(maxAdditionTimeSeconds), C(cooldownTimeSeconds), C(terrain),
    C(minAreaLevel), C(costToEarnRewardUsingDia), C(flag, Bits<R::Flag>())
})

TABLE(RankData, {
    C(id), C(rank), C(exp), C(rankupTimeSeconds), C(maxResidents), C(staminaPumpCapacity),
    C(staminaCapacity), C(staminaProductTimeSeconds), C(bonusCoin), C(maxDangeons), C(maxEnemies),
    C(maxDangeonsEnemies), C(maxTreasureCapacity), C(maxItemCapacity),
    C(maxWarehouseNums, By(kStores))
})

TABLE(MonsterData, {
    C(id), C(name), C(res), C(img), C(type, Values<R::Type>()), C(size, Values<R::Size>()),
    C(group), C(parameters, By(kMonsterStats)), C(exps, By(kStats)), C(saleCond, kTerm), C(terrain),
    C(areaLevelMin), C(areaLevelMax), C(dropDataType, Values<R::DropDataType>()), C(dropDataId),
    C(maxDropCount), C(dropNum), C(dropTakeTimeSeconds), C(dropRate), C(eggId, To(DataTypes::Egg)),
    C(hatchCategory), C(minHatchBasis), C(maxHatchBasis), C(allyExpRate),
    C(skillId, To(DataTypes::Skill)), C(skillAdditionItemId, To(DataTypes::Item)), C(bossComment),
    C(silverPrice), C(flag, Bits<R::Flag>())
})

TABLE(AreaData, {
    C(id), C(initState, Values<R::State>()), C(terrain), C(group), C(level), C(bossLevel),
    C(extraStamina), C(boss, To(DataTypes::Monster)), C(followersNum),
    C(rewardType, Values<R::RewardType>()), C(jobId, To(DataTypes::Job)), C(gender),
    C(treasureId, To(DataTypes::Treasure)), C(secretChipId, To(DataTypes::MapChip)),
    C(materialPoints, By(kPoints)), C(townExpEnemy), C(townExpCloud),
    C(dungeonId, To(DataTypes::Dungeon)), C(comment)
})

TABLE(FacilityData, {
    C(id), C(type, Values<MapChipData::Category>()), C(exp), C(minCosts, By(kPoints)),
    C(maxCosts, By(kPoints)), C(prices, By(kTargets)), C(dataId),
    C(combinatoin, Values<R::Combination>()), C(parentChipId, To(DataTypes::MapChip)),
    C(chips, To(DataTypes::MapChip)), C(wall, To(DataTypes::Wall)), C(constructionTime), C(minHp),
    C(maxHp), C(initNum), C(validRange), C(usePriority), C(motion, One(kMotions)), C(offsetX),
    C(offsetY), C(offsetZ), C(recoveryIntervalFrame), C(recoveryRates, By(kStats)),
    C(bonusParameters, By(kStats)), C(aroundEffectCategory1, kEffects), C(aroundEffectType1, kAbility),
    C(aroundEffectMinValue1), C(aroundEffectMaxValue1), C(aroundEffectCategory2, kEffects),
    C(aroundEffectType2, kAbility), C(aroundEffectMinValue2), C(aroundEffectMaxValue2),
    C(aroundEffectCategory3, kEffects), C(aroundEffectType3, kAbility), C(aroundEffectMinValue3),
    C(aroundEffectMaxValue3), C(levelupItemGroupId, To(DataTypes::ItemGroup)),
    C(minLvupCosts, By(kPoints)), C(maxLvupCosts, By(kPoints)), C(minLvupTimeSeconds),
    C(maxLvupTimeSeconds), C(minProductCapacity), C(maxProductCapacity), C(minProductTimeSeconds),
    C(maxProductTimeSeconds), C(workCostType, One(kStores)), C(minWorkCost), C(maxWorkCost), C(minWorkEffect),
    C(maxWorkEffect), C(minWorkTimeSeconds), C(maxWorkTimeSeconds), C(capacity), C(maxQueue),
    C(minUseCountLimit), C(maxUseCountLimit), C(useCountLimitUnlockItemId, To(DataTypes::Item)),
    C(useCountLimitUnlockItemNum), C(craftTermStudioLevel), C(craftTermIntelligence),
    C(craftTimeSeconds), C(attackPriority), C(maxUseCountOneDay), C(craftGroup), C(explain),
    C(hintEvent, To(DataTypes::Event)), C(evolutionChipId, To(DataTypes::MapChip)),
    C(vehicleId, To(DataTypes::Vehicle)), C(flag, Bits<R::Flag>())
})

TABLE(TalkData, {
    C(id), C(charaId, To(DataTypes::Chara)), C(text)
})

TABLE(GachaJobData, {
    C(id), C(startMonth), C(startDate), C(finishMonth), C(finishDate), C(explain),
    C(groupRateTable), C(rankRates), C(groupSRankExtraRate)
})

TABLE(TutorialData, {
    C(id), C(explains), C(startTermScript, kTerm), C(endTermScript, kTerm),
    C(firstTouchScript, kCommand), C(everyTouchScript, kCommand),
    C(targetType, Values<R::TargetType>()), C(targetValue)
})

TABLE(MapChipData, {
    C(id), C(type, Values<R::Type>()), C(category, Values<R::Category>()), C(tab, One(kTabs)),
    C(sortId), C(group), C(rank), C(gachaEarnNum), C(name), C(res), C(img), C(seb), C(frame),
    C(iconU), C(iconV), C(relatedDataType, Values<R::RelatedDataType>()), C(relatedDataId),
    C(height), C(movementCost), C(targetCost), C(layer, Values<R::Layer>()),
    C(rotation, Values<R::Rotation>()), C(sizeWidth), C(sizeHeight), C(unitWidth), C(unitHeight),
    C(moveSpeedRate), C(flag, Bits<R::Flag>())
})

TABLE(EventMessageData, {
    C(id), C(type), C(title), C(text), C(flag, Bits<R::Flag>())
})

TABLE(SlotData, {
    C(id), C(name), C(type), C(rate), C(execScript, kCommand), C(flag, Bits<R::Flag>())
})

TABLE(CollectionData, {
    C(id), C(category, Values<R::Category>()), C(name), C(res), C(seb), C(iconU), C(iconV),
    C(silverPrice), C(craftTermStudioLevel), C(craftTermIntelligence), C(craftTimeSeconds),
    C(flag, Bits<R::Flag>())
})

TABLE(ItemData, {
    C(id), C(name), C(category, Values<R::Category>()), C(type, Values<R::Type>()), C(sortId),
    C(group), C(craftGroup), C(rank), C(requireLevel), C(iconU), C(iconV),
    C(currency, Values<AppData::Currency>()), C(prices, By(kTargets)), C(copperCoinExchangeRateNum),
    C(explain), C(explain2), C(bonusCategory, Values<R::BonusCategory>()), C(bonusType),
    C(bonusMinValue), C(bonusMaxValue), C(eggBonusType), C(eggBonusValue), C(eggBonusExp),
    C(eggBonusTime), C(relatedDataId), C(billingId), C(craftTermStudioLevel),
    C(craftTermIntelligence), C(craftTimeSeconds), C(initNum), C(flag, Bits<R::Flag>())
})

TABLE(TrophyData, {
    C(id), C(name), C(iconU), C(iconV), C(findScript, kTerm), C(termScript, kTerm),
    C(rewardType, Values<R::RewardType>()), C(rewardId, To(DataTypes::Item)), C(num),
    C(flag, Bits<R::Flag>())
})

TABLE(TerrainData, {
    C(id), C(type), C(category, Values<R::Category>()), C(natureId, To(DataTypes::Terrain)),
    C(natureGroupId), C(res), C(img), C(seb), C(frame), C(res2), C(shoesImg), C(dataId),
    C(weaponId, To(DataTypes::Equip)), C(materialPoints, By(kPoints)), C(monsterGroupId),
    C(dropGroupId), C(materialDropRate), C(itemDropRate), C(minDropNum), C(maxDropNum), C(hp),
    C(appearRate), C(flag, Bits<R::Flag>())
})

TABLE(MaterialData, {
    C(id), C(name), C(type, One(kStores)), C(res), C(imgs), C(seb), C(groupId)
})

TABLE(CharaData, {
    C(id), C(name), C(type, Values<R::Type>()), C(dataId), C(res), C(img), C(imgU), C(imgV),
    C(flag, Bits<R::Flag>())
})

TABLE(SpecialBossData, {
    C(id), C(title), C(level), C(bossLevel), C(difficulty), C(boss, To(DataTypes::Monster)),
    C(enemyTable, RowsOf(DataTypes::Monster)), C(rewardGroupId), C(AppearTerm, kTerm),
    C(chipId, To(DataTypes::MapChip)), C(comment)
})

TABLE(ExchangeData, {
    C(id), C(category, Values<R::Category>()), C(srcEquipId, To(DataTypes::Equip)),
    C(dstEquipId, To(DataTypes::Equip)), C(initRequiredNum), C(requiredNumRisingNum),
    C(flag, Bits<R::Flag>())
})

TABLE(TreasureData, {
    C(id), C(name), C(res), C(img), C(group), C(minLevel), C(maxLevel), C(hp), C(rank), C(week),
    C(equipId1, To(DataTypes::Equip)), C(equipRate1), C(equipNum1),
    C(equipId2, To(DataTypes::Equip)), C(equipRate2), C(equipNum2),
    C(equipId3, To(DataTypes::Equip)), C(equipRate3), C(equipNum3), C(itemId1, To(DataTypes::Item)),
    C(itemRate1), C(minItemNum1), C(maxItemNum1), C(itemId2, To(DataTypes::Item)), C(itemRate2),
    C(minItemNum2), C(maxItemNum2), C(itemId3, To(DataTypes::Item)), C(itemRate3), C(minItemNum3),
    C(maxItemNum3), C(furnitureId, To(DataTypes::MapChip)), C(furnitureRate), C(furnitureNum),
    C(valuableId, To(DataTypes::Valuable)), C(valuableRate), C(valuableNum),
    C(skillId, To(DataTypes::Skill)), C(skillRate), C(skillNum), C(jobId, To(DataTypes::Job)),
    C(jobRate), C(jobNum), C(flag, Bits<R::Flag>())
})

TABLE(JobGroupData, {
    C(id), C(name), C(equipAffinity, By(kEquipTypes)), C(flag, Bits<R::Flag>())
})

TABLE(WallData, {
    C(id), C(type, Values<R::Type>()), C(res), C(img), C(seb)
})

TABLE(WarehouseData, {
    C(id), C(materialType, One(kStores)),
    C(dataStructure, Values<R::DataStructure>()), C(capacity), C(flag, Bits<R::Flag>())
})

TABLE(DungeonData, {
    C(id), C(name), C(distance), C(minExtraLv), C(maxExtraLv), C(defeatCountMaxExtraLv),
    C(enemyRate), C(treasureRate), C(minEnemyHitCount), C(maxEnemyHitCount), C(minTreasureHitCount),
    C(maxTreasureHitCount), C(monsterTerrain), C(enemyTable, RowsOf(DataTypes::Monster)),
    C(treasureTable, RowsOf(DataTypes::Treasure)), C(boss, To(DataTypes::Monster)),
    C(rewardTreasure, To(DataTypes::Treasure)), C(flag, Bits<R::Flag>())
})

TABLE(EventData, {
    C(id), C(onceLimit), C(termScript, kTerm), C(execScript, kCommand)
})

TABLE(ManualData, {
    C(id), C(texts)
})

TABLE(CampaignData, {
    C(id), C(name), C(sortId), C(periodOfTime), C(bonusScript, kCommand), C(clearTerm, kTerm)
})

TABLE(ExpData, {
    C(id), {"level", {}}, C(exp), C(hatchTimeSeconds)
})

TABLE(ItemGroupData, {
    C(id), C(items, RowsOf(DataTypes::Item))
})

TABLE(JobData, {
    C(id), C(name), C(type, Values<R::Type>()), C(category, Values<R::Category>()),
    C(group, To(DataTypes::JobGroup)), C(recruitCost), C(saleCount), C(restockCopperCoinCost),
    C(saleCond, kTerm), {"jobRank", Of<R>(&R::rank)}, C(initRecruitChancesNum), C(resHead), C(imgHeads),
    C(resBody), C(imgBodys), C(resHand), C(imgHands), C(resFoot), C(imgFoots),
    C(weapon, To(DataTypes::Equip)), C(shield, To(DataTypes::Equip)), C(life), C(slotsNum),
    C(searchingRange), C(dispatchExploreRange), C(cloudDispelRange), C(conquestExtraCost),
    C(dispatchExtraCost), C(parameters, By(kStats)), C(skills, To(DataTypes::Skill)), C(explain),
    C(flag, Bits<R::Flag>())
})

TABLE(HouseData, {
    C(id), C(type, Values<R::Type>()), C(category, Values<R::Category>()), C(name),
    C(costs, By(kPoints)), C(jobGroup, To(DataTypes::JobGroup)),
    C(jobCategory, Values<JobData::Category>()), C(capacity, By(kPlots)),
    C(maxExtraBedPlacementNums, By(kPlots)), C(maxStoreShelfPlacementNums, By(kPlots)),
    C(maxMonsterRoomPlacementNums, By(kPlots)), C(res), C(img), C(bedId, To(DataTypes::MapChip)),
    C(studioId, To(DataTypes::MapChip)), C(regiId, To(DataTypes::MapChip)),
    C(shelfId, To(DataTypes::MapChip)), C(storageId, To(DataTypes::MapChip)),
    C(floorId, To(DataTypes::MapChip)), C(fenceId, To(DataTypes::Wall)),
    C(craftCategory, Values<R::CraftCategory>()), C(craftType, Values<R::CraftType>()),
    C(materialType, One(kStores)), C(materialPoint), C(openingHour), C(closingHour),
    C(equipExpType, Values<R::EquipExpType>()), C(jobRank), C(flag, Bits<R::Flag>())
})

TABLE(EquipData, {
    C(id), C(name), C(category, Values<R::Category>()), C(type, Values<R::Type>()), C(sortId),
    C(group), C(rank), C(res), C(img), C(motion, One(kMotions)), C(iconU), C(iconV),
    C(unlockEquip, To(DataTypes::Equip)), C(expRate), C(attribute), C(parameters, By(kStats)),
    C(shootingRange), C(currency, Values<AppData::Currency>()), C(mixBonusExp),
    C(prices, By(kTargets)), C(copperCoinExchangeRateNum), C(productCost), C(craftTermStudioLevel),
    C(craftTermIntelligence), C(craftTimeSeconds), C(flag, Bits<R::Flag>())
})

TABLE(ValuableData, {
    C(id), C(name), C(type), C(sortId), C(rank), C(iconU), C(iconV), C(saleTerm, kTerm),
    C(coinPrice), C(buyTerm, kTerm), C(explain), C(bonusCategory, Values<R::BonusCategory>()),
    C(bonusType, Values<R::BonusType>()), C(bonusMinValue), C(bonusMaxValue),
    C(flag, Bits<R::Flag>())
})

TABLE(NameData, {
    C(id), C(name), C(flag, Bits<R::Flag>())
})

TABLE(BalloonData, {
    C(id), C(text), C(flag, Bits<BalloonFlags>()), C(flag2, Bits<BalloonFlags, 32>())
})

TABLE(ResearchData, {
    C(id), C(name), C(category, Values<R::Category>()), C(iconU), C(iconV), C(minLevel),
    C(maxLevel), C(findTermTextReleaseTownRank), C(minCosts, By(kResearchPoints)),
    C(maxCosts, By(kResearchPoints)), C(minTimeSeconds), C(maxTimeSeconds), C(rebirthTimeSeconds),
    C(researchMax), C(findTermScript, kTerm), C(effectScript, kCommand), C(explain), C(findTermText),
    C(flag, Bits<R::Flag>())
})

TABLE(StringData, {
    C(id), C(text)
})

TABLE(EggData, {
    C(id), C(name), C(res), C(img)
})

TABLE(MaterialShopData, {
    C(id), C(name), C(saleItemId, To(DataTypes::Item)), C(saleAmount), C(priceMin), C(priceMax),
    C(saleEnableCount), C(saleTerm, kTerm), C(explain), C(flag)
})

TABLE(VehicleData, {
    C(id), C(type, Values<R::Type>()), C(res), C(img), C(res2), C(seb), C(sebLoad), C(speedRate),
    C(flag, Bits<R::Flag>())
})

TABLE(MissionData, {
    C(id), C(name), C(challengeScr, kTerm), C(condType, Values<R::CondType>()), C(condTarget),
    C(condValueMin), C(condValueMax), C(rewardId, To(DataTypes::Item)), C(rewardValueMin),
    C(rewardValueMax)
})
// clang-format on

}  // namespace game
