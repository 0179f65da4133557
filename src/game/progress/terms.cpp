/*
 * Evaluates conditions that are written as lines of integers, and takes away what such a script
 * costs. A line starts with a code, for which kTerms holds one function in one of three forms;
 * CheckTerm calls it, reads target and comparer from the line and lets Compare decide. A script
 * holds if all its lines do. While a TermPass is on, values without an id and the counts of built
 * cells are stored in `pass`, which the functions here share, so that many conditions can be
 * checked without counting the world again.
 */
#include "game/progress/terms.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "game/ai/define.h"
#include "game/combat/boss_conquest_system.h"
#include "game/combat/dispatch_system.h"
#include "game/combat/enemy_base_system.h"
#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/area_data.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/equip_data.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/house_data.h"
#include "game/data/item_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/research_data.h"
#include "game/data/script.h"
#include "game/data/skill_data.h"
#include "game/data/trophy_data.h"
#include "game/data/tutorial_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/holdings.h"
#include "game/economy/my_coin.h"
#include "game/economy/research_system.h"
#include "game/ecs/components/construction_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/area_system.h"
#include "game/map/construction_system.h"
#include "game/progress/event_scripts.h"
#include "game/progress/friend_campaign_system.h"
#include "game/progress/trophy_system.h"
#include "game/town/egg_system.h"
#include "game/town/land_system.h"
#include "game/town/ostrel_system.h"
#include "game/town/town_system.h"

namespace game::AppData {
namespace {

// How to read a code. A line is [code, target, comparer]; with an id, [code, id, target, comparer];
// a yes-or-no question is [code, id].
struct Term {
    // A row sets one of the three functions. This form needs no id, and it is the one whose
    // results ValueOf can store.
    int64_t (*value)() = nullptr;
    int64_t (*valueOf)(int id) = nullptr;
    // The answer is final: target and comparer are not read, and there is no progress to show.
    bool (*holds)(int id) = nullptr;
};

template <SaveInt key>
int64_t SavedValue() {
    // The key is a template parameter, so that each key gives a plain function whose address fits
    // into Term::value. OfRealm and CountWeak do the same with their parameters.
    return Saved(key);
}

game::World& World() { return Worlds::Instance().Main; }
Subset& Towns() { return World().GetSubSet(ComponentType::Town); }
template <class Test>
bool AnyTown(Test test) {
    for (Entity& town : Towns())
        if (test(town)) return true;
    return false;
}

template <int (*count)(game::World&)>
int64_t OfRealm() {
    return count(World());
}
template <int paramId, int percent>
int64_t CountWeak() {
    return OstrelSystem::CountResidentLowParameter(World(), paramId, percent);
}

// Values that have already been counted.
struct {
    // Values are stored and reused only while this is set.
    bool on = false;
    // The update of the world to which the stored values belong; TermPass compares it with the
    // current one.
    int64_t update = -1;  // of the world
    // Tells whether the list in BuiltCells belongs to this pass.
    bool builtCells = false;
    // The index is the code. No value means that it was not counted yet, which differs from a
    // count of 0.
    std::array<std::optional<int64_t>, Script::Count> values;
} pass;

// Finished chips; index: kind.
const std::vector<int>& BuiltCells() {
    static std::vector<int> cells;
    // The first call of a pass sets the flag, finds it was off and counts; later calls return the
    // list. Outside a pass the flag is not touched and the count is made each time. A new count
    // overwrites the list behind references returned before.
    if (pass.on && std::exchange(pass.builtCells, true)) return cells;
    return cells = OstrelSystem::CountBuiltCells(World());
}
// Each field or store that was bought covers several cells.
int64_t CountBuilt(const MapChipData& chip) {
    // A kind of 2 x 3 cells with 12 finished cells counts as 12 / 6 = 2. The lower limit of 1
    // prevents a division by zero.
    return BuiltCells()[chip.id] / std::max(chip.unitWidth * chip.unitHeight, 1);
}

int64_t CountSites(const MapChipData& chip) {
    int64_t sites = 0;
    // Just the parent of a site counts, so that a site is not counted again for its other
    // entities.
    for (const Entity& e : World().GetSubSet(ComponentType::Construction))
        sites += ConstructionSystem::IsConstructionParent(e) &&
                 e.construction().mapChipDataId == chip.id;
    return sites;
}

// Ruins that can be rebuilt.
int64_t CountRuins() {
    int64_t ruins = 0;
    for (const Entity& site :
         World().GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Construction)))
        ruins += site.mapChip().GetData().type == MapChipData::TYPE_BURNMARK &&
                 site.construction().IsParent(site);
    return ruins;
}

// The town that has most of the item; null without towns.
Entity* RichestTown(const ItemData& item) {
    Entity* richest = nullptr;
    for (Entity& town : Towns())
        if (!richest || GetItemStock(&town, item) > GetItemStock(richest, item)) richest = &town;
    return richest;
}

template <ItemData* (*coin)()>
int64_t CoinsOfAllTowns() {
    int64_t sum = 0;
    // The getter is called here and not when kTerms is built, since that happens at compile time,
    // before there is an item. A null item adds 0.
    for (Entity& town : Towns()) sum += coin() ? GetCoinDeposit(&town, *coin()) : 0;
    return sum;
}

template <class Table, class Test>
int64_t Count(const Table& table, Test test) {
    int64_t count = 0;
    // Adds up what the test returns: a bool counts the records, a number sums them. With defeats
    // of 3, 0 and 5, MonsterHuntedTypes gives 2 and MonsterHuntedNum gives 8.
    for (auto& record : table) count += test(record);
    return count;
}

// A condition with a code that has no row is never met.
constexpr auto kTerms = [] {
    // The braces set all functions to null, which is how CheckTerm recognises a code without a
    // row. The lambdas in the rows must not capture anything, or they would not convert to
    // function pointers.
    std::array<Term, Script::Count> t{};
    auto value = [&](int code, int64_t (*read)()) { t[code].value = read; };
    auto valueOf = [&](int code, int64_t (*read)(int)) { t[code].valueOf = read; };
    auto holds = [&](int code, bool (*test)(int)) { t[code].holds = test; };

    value(Script::RealYear, [] { return int64_t(GetRealYear()); });
    value(Script::RealMonth, [] { return int64_t(GetRealMonth()); });
    value(Script::RealDay, [] { return int64_t(GetRealDay()); });
    // A line with EVERYDAY holds on each day of the week.
    holds(Script::RealDayOfWeek,
          [](int day) { return day == EVERYDAY || day == GetRealDayOfWeek(); });
    value(Script::Time, [] { return int64_t(GetHour()); });
    // Milliseconds to whole hours, rounded down: 5,400,000 give 1.
    value(Script::PlayTime, [] { return Saved(SYSSAVEL_PLAY_TIME_MILLIS) / 3'600'000; });

    value(Script::Coin, [] { return int64_t(GetCoin()); });
    valueOf(Script::Point, [](int id) { return int64_t(GetPoint(id)); });
    value(Script::Stamina, [] { return int64_t(GetStamina()); });
    value(Script::GoldCoinNum, CoinsOfAllTowns<DataCache::goldCoin>);
    value(Script::SilverCoinNum, CoinsOfAllTowns<DataCache::silverCoin>);
    value(Script::CopperCoinNum, CoinsOfAllTowns<DataCache::copperCoin>);
    valueOf(Script::Item, [](int id) {
        // The stock of the richest town counts, not the sum of all towns, because ConsumeScript
        // takes the amount from that one town. An unknown id gives 0, which is still compared, so
        // a line that asks for at most 0 is met.
        auto* item = Data::itemData.Find(id);
        return int64_t(item ? GetItemStock(RichestTown(*item), *item) : 0);
    });
    // These items belong to the realm and are looked up without a town. FoodTypes asks the towns
    // instead, and one that has the food is enough.
    value(Script::ItemTypes, [] {
        return Count(Data::itemData, [](auto& item) {
            return item.category == ItemData::CATEGORY_GLOBAL_ITEM &&
                   item.type == ItemData::TYPE_ITEM && HasItem(nullptr, item);
        });
    });
    value(Script::FoodTypes, [] {
        return Count(Data::itemData, [](auto& item) {
            return item.category == ItemData::CATEGORY_ITEM && item.type == ItemData::TYPE_FOOD &&
                   AnyTown([&](Entity& town) { return HasItem(&town, item); });
        });
    });
    value(Script::ItemStockNum, OfRealm<OstrelSystem::CountItemStock>);
    // One full town is enough; the towns are not added up.
    holds(Script::PointFull, [](int id) {
        return AnyTown([&](Entity& town) { return GetPoint(id, &town) >= GetMaxPoint(id, &town); });
    });

    value(Script::TownsNum, [] { return int64_t(Towns().count()); });
    // The id in the line is ignored. It is enough that the rank of one town has an expRate of 100
    // or more.
    holds(Script::RankPointFull, [](int) {
        return AnyTown([](Entity& town) { return town.parameter()[Param::Rank].expRate() > 99; });
    });
    value(Script::LandsNum, [] { return int64_t(World().system<LandSystem>().landsCount()); });
    valueOf(Script::HouseBuildNum, [](int id) {
        auto* house = Data::houseData.Find(id);
        return int64_t(house ? World().system<LandSystem>().CountHouseOf(*house) : 0);
    });
    value(Script::ResidentsNum,
          [] { return int64_t(OstrelSystem::CountResidnets(World(), false)); });
    value(Script::JobsNum, OfRealm<OstrelSystem::CountRecruitedJobs>);
    holds(Script::Job, [](int id) {
        auto* group = Data::jobGroupData.Find(id);
        return group && OstrelSystem::IsRecruited(World(), *group);
    });
    value(Script::HomeownerNum, OfRealm<OstrelSystem::CountHouseowner>);
    value(Script::LowHpNum, CountWeak<Param::HP, Define::TIRED_WALK_HP_RATE_THRESHOLD>);
    value(Script::LowMpNum, CountWeak<Param::MP, Define::LOW_MP_RATE_THRESHOLD>);
    value(Script::LowEnergyNum, CountWeak<Param::Energy, Define::LOW_ENERGY_RATE_THRESHOLD>);
    // Counts what is finished. BuildAndStockNum also adds the sites under construction and the
    // unplaced stock of the same kind.
    valueOf(Script::Build, [](int id) {
        auto* chip = Data::mapChipData.Find(id);
        return chip ? CountBuilt(*chip) : 0;
    });
    valueOf(Script::BuildAndStockNum, [](int id) {
        auto* chip = Data::mapChipData.Find(id);
        return chip ? CountBuilt(*chip) + CountSites(*chip) + chip->stock() : 0;
    });
    value(Script::BuildNum, OfRealm<OstrelSystem::CountBuiltMapChipAll>);
    value(Script::BrokenFacilitiesNum, CountRuins);
    value(Script::DangeonsNum, [] {
        // The list may hold other bases, so the category decides.
        return Count(World().system<EnemyBaseSystem>().EnumerateDungeons(false), [](auto* base) {
            return base->mapChip().GetData().category == MapChipData::CATEGORY_DUNGEON;
        });
    });
    value(Script::TreasureStockNum, OfRealm<OstrelSystem::CountTreasureStock>);
    value(Script::EggStockNum, [] {
        int64_t eggs = 0;
        for (Entity& town : Towns())
            eggs += World().system<EggSystem>().CountEggsInWarehouse(&town);
        return eggs;
    });

    value(Script::AreaOpenNum,
          [] { return int64_t(World().system<AreaSystem>().CountExploredArea()); });
    // An unknown id gives false here, as in the other questions that look up a record. Unlike a
    // count of 0, this cannot be turned into a yes by a comparer.
    holds(Script::AreaOpen, [](int id) {
        auto* area = Data::areaData.Find(id);
        return area && World().system<AreaSystem>().GetAreaState(*area) == AreaData::STATE_EXPLORED;
    });
    valueOf(Script::FacilityLevel, [](int id) {
        auto* chip = Data::mapChipData.Find(id);
        return int64_t(chip ? chip->facilityData().level : 0);
    });

    value(Script::MonsterHuntedTypes, [] {
        return Count(Data::monsterData, [](auto& monster) { return monster.defeatCount() > 0; });
    });
    value(Script::MonsterHuntedNum, [] {
        return Count(Data::monsterData, [](auto& monster) { return monster.defeatCount(); });
    });
    valueOf(Script::EquipNumByCategory, [](int category) {
        return Count(Data::equipData,
                     [=](auto& equip) { return equip.category == category && equip.isFound(); });
    });

    value(Script::Rank, SavedValue<SAVEI_BEST_TOWN_RANK>);
    value(Script::MissionCompleteCount, SavedValue<SAVEI_MISSION_TOTAL_CLEAR>);
    value(Script::CloudRemovedNum, SavedValue<SAVEI_CLOUD_REMOVED_NUM>);
    value(Script::DispatchCount, SavedValue<SAVEI_DISPATCH_COUNT>);
    value(Script::ExploreSuspendedNum,
          [] { return int64_t(World().system<DispatchSystem>().CountSuspendedExplorer()); });
    value(Script::DownNum, [] { return int64_t(World().system<TownSystem>().woundedsCount()); });
    value(Script::ChallengeableBossCount, [] {
        return int64_t(World().system<BossConquestSystem>().CountChallengeAbleConquest());
    });
    value(Script::AllyMonsterNum,
          [] { return int64_t(World().system<MonsterSystem>().allyMonstersNum()); });
    valueOf(Script::FriendMonsterNum,
            [](int id) { return int64_t(FriendCampaignSystem::GetDefeatForMonsterId(id)); });
    value(Script::TreasureAnalysisCount, SavedValue<SAVEI_TREASURE_ANALYSIS_COUNT>);
    value(Script::DungeonVictoryCount, SavedValue<SAVEI_DUNGEON_VICTORY_COUNT>);
    value(Script::DungeonSortieCount, SavedValue<SAVEI_DUNGEON_SORTIE_COUNT>);
    value(Script::BossBattleSortieCount, SavedValue<SAVEI_BOSS_BATTLE_SORTIE_COUNT>);
    value(Script::DungeonLoseCount, SavedValue<SAVEI_DUNGEON_LOSE_COUNT>);
    value(Script::BossBattleLoseCount, SavedValue<SAVEI_BOSS_BATTLE_LOSE_COUNT>);
    value(Script::TotalVisitorNum, SavedValue<SAVEI_TOTAL_VISITOR_NUM>);
    value(Script::FriendHelperCount, SavedValue<SAVEI_TOTAL_HELPER_COUNT>);
    value(Script::FriendMaxNum, SavedValue<SAVEI_BEST_FRIEND_NUM>);
    value(Script::HatchMonsterNum, SavedValue<SAVEI_HATCH_MONSTER_NUM>);

    value(Script::SkillTypeNum,
          [] { return Count(Data::skillData, [](auto& skill) { return skill.isFound(); }); });
    valueOf(Script::Valuable, [](int id) {
        auto* valuable = Data::valuableData.Find(id);
        return int64_t(valuable ? valuable->stock() : 0);
    });

    holds(Script::EventExeced, [](int id) {
        auto* event = Data::eventData.Find(id);
        return event && event->isExecuted();
    });
    value(Script::ResearchCount,
          [] { return int64_t(World().system<ResearchSystem>().TotalResearchCount()); });
    holds(Script::Researched,
          [](int id) { return World().system<ResearchSystem>().IsResearched(id); });
    holds(Script::FindResearch, [](int id) {
        auto* research = Data::researchData.Find(id);
        return research && research->isFound();
    });
    holds(Script::Trophy, [](int id) {
        auto* trophy = Data::trophyData.Find(id);
        return trophy && trophy->isCompleted();
    });
    value(Script::TrophiesNum, [] { return int64_t(TrophySystem::CountCompletedTrophies()); });
    holds(Script::TutorialComplete, [](int id) {
        auto* tutorial = Data::tutorialData.Find(id);
        return tutorial && tutorial->isEnd();
    });
    // The mask keeps the shift within 0 to 31, as a larger or negative one would be undefined for
    // an int. Bit 33 becomes bit 1, which tests the flag 2.
    holds(Script::OpenFlag, [](int bit) { return CheckSaveFlag(1 << (bit & 31)); });
    return t;
}();

// A line may be shorter than its form: the numbers left out read as 0.
int Operand(const Ints& line, size_t index) { return index < line.size() ? line[index] : 0; }

int64_t ValueOf(int code) {
    // Outside a pass the value is read anew each time. Values that depend on an id do not come
    // through here, since `pass` has one place for each code and not one for each id.
    if (!pass.on) return kTerms[code].value();
    auto& counted = pass.values[code];
    if (!counted) counted = kTerms[code].value();
    return *counted;
}

}  // namespace

TermPass::TermPass(bool anew) {
    // The values of an earlier pass are used again if the world has not been updated since. `anew`
    // is for callers that changed something within the same update. The assignment resets the
    // whole record, `on` included, so `on` must be set after it.
    if (anew || pass.update != World().updates()) pass = {.update = World().updates()};
    pass.on = true;
}
// The values remain for a later pass in the same update, but are not read until then. Passes must
// not be nested: the end of the inner one would switch off the outer one, too.
TermPass::~TermPass() { pass.on = false; }

// COMPARA_OVER and COMPARA_UNDER include the target, COMPARA_OVER_UP and COMPARA_LESS do not. For
// a target of 5, a value of 5 meets OVER, UNDER and EQUAL. An unknown comparer is not met.
bool Compare(int64_t value, int64_t target, int comparer) {
    switch (comparer) {
        case Script::COMPARA_OVER_UP:
            return value > target;
        case Script::COMPARA_OVER:
            return value >= target;
        case Script::COMPARA_UNDER:
            return value <= target;
        case Script::COMPARA_LESS:
            return value < target;
        case Script::COMPARA_EQUAL:
            return value == target;
        case Script::COMPARA_NOT_EQUAL:
            return value != target;
        default:
            return false;
    }
}

bool CheckTerm(const Ints& line, TermProgress& progress) {
    // Cleared first, so that a line that fails early or is a yes-or-no question does not show the
    // numbers of the line before.
    progress = {};
    int code = Operand(line, 0);
    // This check protects the access to kTerms. An empty line needs its own test, because Operand
    // would read it as code 0.
    if (line.empty() || code < 0 || code >= Script::Count) return false;
    const Term& term = kTerms[code];
    if (term.holds) return term.holds(Operand(line, 1));
    // Position of the next number to read. In [code, 10, comparer] the target is at 1. In [code,
    // 7, 10, comparer] the id 7 is read first, which moves the target to 2.
    size_t operand = 1;
    if (term.value) {
        progress.value = ValueOf(code);
    } else if (term.valueOf) {
        progress.value = term.valueOf(Operand(line, operand++));
    } else {
        return false;
    }
    progress.target = Operand(line, operand);
    return Compare(progress.value, progress.target, Operand(line, operand + 1));
}

bool CheckTermProgress(const Ints2& script, TermProgress& progress, bool allowNoTerm) {
    // `progress` keeps what the caller had in it.
    if (script.empty()) return allowNoTerm;
    // Stops at the first line that is not met, so `progress` then describes that line. If all are
    // met, it describes the last one.
    return std::ranges::all_of(script, [&](const Ints& line) { return CheckTerm(line, progress); });
}

// Takes the costs without testing whether there is enough, so the script has to be checked before.
// It reads the same lines as CheckTerm and ignores the comparer.
void ConsumeScript(const Ints2& script) {
    for (const Ints& line : script) {
        int id = Operand(line, 1), amount = Operand(line, 2);
        switch (Operand(line, 0)) {
            case Script::Coin:
                // Coins have no id, so the second number of the line is already the amount.
                MyCoin::GetInstance().UseCoin(id);
                break;
            case Script::Point:
                SubPoint(id, amount);
                break;
            case Script::Item:
                // The same choice of town as in the condition, so the amount comes from the stock
                // that was compared.
                SubItem(RichestTown(Data::itemData.Get(id)), Data::itemData.Get(id), amount);
                break;
            case Script::Building:
                // Building has no row in kTerms: it is a cost here, and as a condition it is not
                // met.
                Data::facilityData.Get(id).SubStock(amount);
                break;
            case Script::Valuable:
                Data::valuableData.Get(id).SubStock(amount);
                break;
            default:
                // Other codes cost nothing, so a script can mix prices with plain conditions such
                // as a rank.
                break;
        }
    }
}

bool CheckTerm(const Ints2& script, bool allowNoTerm) {
    TermProgress progress;
    return CheckTermProgress(script, progress, allowNoTerm);
}

bool CheckTerm(int eventId) {
    auto* event = Data::eventData.Find(eventId);
    // An unknown event fails, and so does one that may happen once and already did.
    if (!event || (event->onceLimit && event->isExecuted())) return false;
    // An event without conditions does not hold, because an empty script is not allowed here.
    return CheckTerm(event->termScript, false);
}

}  // namespace game::AppData
