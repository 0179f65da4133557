/*
 * Tells which values must follow the code of a script line, as a list with one entry for each
 * value. Two tables, one for terms and one for commands, are built on the first call and never
 * change; a lookup picks one by the kind and searches it. An entry is a data type if the value is
 * the id of a record, or one of the negative operands of the header otherwise. The order of a list
 * is the order of the words in the line.
 */
#include "script_lines.h"

#include <map>

namespace game {

using namespace Script;

// The same code can need other values in each table. Coin takes a number and a comparer as a term,
// but only a number as a command; Job needs a JobGroup record as a term, but a Job record and a
// number as a command. The pointer leads into a static map, so it stays valid until the program
// ends.
const Ints* OperandsOf(Meaning::Kind kind, int code) {
    static const auto terms = [] {
        std::map<int, Ints> forms;
        // Values that stand alone and are compared with a number. The number comes before the
        // comparer, as in "Rank 5 >=".
        for (int read : {RealYear,
                         RealMonth,
                         RealDay,
                         Time,
                         PlayTime,
                         Coin,
                         ResidentsNum,
                         JobsNum,
                         BuildNum,
                         Rank,
                         AreaOpenNum,
                         TrophiesNum,
                         MissionCompleteCount,
                         ItemTypes,
                         FoodTypes,
                         MonsterHuntedTypes,
                         MonsterHuntedNum,
                         DangeonsNum,
                         CloudRemovedNum,
                         BrokenFacilitiesNum,
                         TownsNum,
                         DownNum,
                         LandsNum,
                         LowHpNum,
                         LowMpNum,
                         LowEnergyNum,
                         DispatchCount,
                         TreasureAnalysisCount,
                         ResearchCount,
                         HomeownerNum,
                         Stamina,
                         TreasureStockNum,
                         SkillTypeNum,
                         DungeonVictoryCount,
                         DungeonSortieCount,
                         BossBattleSortieCount,
                         DungeonLoseCount,
                         BossBattleLoseCount,
                         ExploreSuspendedNum,
                         TotalVisitorNum,
                         ChallengeableBossCount,
                         FriendHelperCount,
                         FriendMaxNum,
                         ItemStockNum,
                         GoldCoinNum,
                         SilverCoinNum,
                         CopperCoinNum,
                         EggStockNum,
                         HatchMonsterNum,
                         AllyMonsterNum})
            forms[read] = {AnyNumber, Comparer};
        // These also need to know what is counted, so three values follow the code: what, the
        // number and the comparer. A data type given here makes the reader look up the word as a
        // key of that table.
        for (auto [count, what] : std::map<int, int>{{Point, PointType},
                                                     {Build, DataTypes::MapChip},
                                                     {Item, DataTypes::Item},
                                                     {HouseBuildNum, DataTypes::House},
                                                     {EquipNumByCategory, AnyNumber},
                                                     {BuildAndStockNum, DataTypes::MapChip},
                                                     {FacilityLevel, DataTypes::MapChip},
                                                     {FriendMonsterNum, DataTypes::Monster},
                                                     {Valuable, DataTypes::Valuable}})
            forms[count] = {what, AnyNumber, Comparer};
        // Terms without a comparer: one value completes the line, and a further word would be
        // refused, since the number of words must match.
        for (auto [question, what] : std::map<int, int>{{RealDayOfWeek, AnyNumber},
                                                        {EventExeced, DataTypes::Event},
                                                        {Job, DataTypes::JobGroup},
                                                        {AreaOpen, DataTypes::Area},
                                                        {Trophy, DataTypes::Trophy},
                                                        {PointFull, PointType},
                                                        {Researched, DataTypes::Research},
                                                        {FindResearch, DataTypes::Research},
                                                        {TutorialComplete, DataTypes::Tutorial},
                                                        {OpenFlag, AnyNumber}})
            forms[question] = {what};
        // Without this entry the lookup would give null and the code would be refused as a term.
        forms[RankPointFull] = {};
        return forms;
    }();
    // No value is optional. A line with Item must name its event message, too, or the reader
    // reports a wrong number of words.
    static const std::map<int, Ints> commands = {
        {Coin, {AnyNumber}},
        {Point, {PointType, AnyNumber}},
        {Job, {DataTypes::Job, AnyNumber}},
        {Item, {DataTypes::Item, AnyNumber, DataTypes::EventMessage}},
        {Talk, {DataTypes::Talk}},
        {Delay, {AnyNumber}},
        {Event, {DataTypes::Event}},
        {EventMsg, {DataTypes::EventMessage}},
        {Building, {DataTypes::MapChip, AnyNumber, DataTypes::EventMessage}},
        {EnableDangeon, {}},
        {EnableRankExpGet, {}},
        {EnableVisitor, {}},
        {Variable, {AnyNumber, AnyNumber}},
        {String, {AnyNumber, DataTypes::String}},
        {RandomPickupBegin, {AnyNumber}},
        {RandomPickupEnd, {}},
        {MenuOpen, {MenuNumber}},
        {EnableResident, {}},
        {EnableHighSpeed, {}},
        {EnableBuildSkip, {}},
        {FindResearch, {DataTypes::Research}},
        {CameraMoveFacility, {DataTypes::Facility, AnyNumber}},
        {CameraMoveResident, {DataTypes::Job, AnyNumber}},
        {Stamina, {AnyNumber}},
        {OpenFlag, {AnyNumber}},
        {EnableGacha, {}},
        {Equip, {DataTypes::Equip, AnyNumber, DataTypes::EventMessage}},
        {Skill, {DataTypes::Skill, AnyNumber, DataTypes::EventMessage}},
        {CameraScroll, {AnyNumber, AnyNumber}},
        {EnableOstrel, {}},
        {Valuable, {DataTypes::Valuable, AnyNumber, DataTypes::EventMessage}},
        {AreaGroupOpen, {AnyNumber}},
        {House, {DataTypes::House}},
    };
    // Any kind except Term is looked up among the commands, so callers must make sure that the
    // column holds script lines.
    const auto& forms = kind == Meaning::Term ? terms : commands;
    auto found = forms.find(code);
    return found != forms.end() ? &found->second : nullptr;
}

}  // namespace game
