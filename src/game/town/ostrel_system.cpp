/*
 * Answers questions about the whole realm by adding up towns, residents, map chips and stores.
 * Counts are made afresh on each call from the world's entity sets; the ruler is the one result
 * that is kept, in king_, and is searched for again once that entity is dead. Residents are
 * counted through one shared helper with a condition, and buildings through a table of cells per
 * chip kind that is turned into whole things. Init must run for destroyed stores to be dropped
 * from the realm's shared parameters.
 */
#include "game/town/ostrel_system.h"

#include <algorithm>

#include "base/deref.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/numbers.h"
#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/job_group_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/warehouse_data.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/block_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/components/skill_component.h"
#include "game/ecs/event_type.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/town/block_system.h"
#include "game/town/land_system.h"
#include "game/town/relocation_system.h"
#include "game/town/town_system.h"

namespace game {
namespace {

const Entities& Towns(World& world) { return world.system<TownSystem>().towns(); }

// `fits` may return anything that converts to bool; the cast makes each resident add exactly 0 or
// 1.
template <class F>
int CountResidents(World& world, bool includeFriend, F fits) {
    int count = 0;
    for (Entity& e : OstrelSystem::GetResidents(world, includeFriend)) count += bool(fits(e));
    return count;
}

bool Rules(const Entity& e) { return e.hasHuman() && e.human().job().isKing(); }

// The category is checked before the warehouse data is asked for, and a warehouse without data is
// a store of nothing. `material` is a parameter id such as Param::Treasure.
bool IsStoreOf(const Entity& e, int material) {
    if (!e.hasMapChip() || e.mapChip().GetData().category != MapChipData::CATEGORY_WAREHOUSE)
        return false;
    const WarehouseData* store = WarehouseSystem::GetWarehouseData(e);
    return store && store->materialType == material;
}

// Warehouses qualify by category whatever their type is; other chips need one of the four types.
// Either way the chip must be placable.
bool Counts(const MapChipData& chip) {
    constexpr int kTypes[] = {MapChipData::TYPE_BUILDING, MapChipData::TYPE_FARMING,
                              MapChipData::TYPE_RESERVOIR, MapChipData::TYPE_PASTURE};
    return chip.isFound() && chip.Check(MapChipData::FLAG_PLACABLE) &&
           (Contains(kTypes, chip.type) || chip.category == MapChipData::CATEGORY_WAREHOUSE);
}

// A thing on the ground that covers several cells has one chip in each cell.
template <class Fits>
int CountBuilt(World& world, Fits fits) {
    // Turns cells into things: 12 cells of a chip that is 2 wide and 3 high make 12 / 6 = 2. Chip
    // ids serve as indexes into the table, so they must run from 0 without exceeding the size of
    // the data. Kinds with no cell are skipped before `fits` is asked.
    std::vector<int> cells = OstrelSystem::CountBuiltCells(world);
    int count = 0;
    for (const MapChipData& chip : Data::mapChipData)
        if (int number = cells[chip.id]; number > 0 && fits(chip))
            count += Div(number, chip.unitWidth * chip.unitHeight);
    return count;
}

}  // namespace

void OstrelSystem::Init(World& world) {
    world.AddEventHandler<&OstrelSystem::OnDestructMapChips>(EventType::DestructMapChips, this);
}

ParameterComponent& OstrelSystem::parameter() const {
    // The realm entity must exist and carry parameters; this is no query that copes with a missing
    // one.
    return Deref(world_.ostrelEntity()).parameter();
}
int OstrelSystem::stamina() const { return parameter().GetValue(Param::Stamina); }
int OstrelSystem::facilitiesCount() const { return CountFacilities(world_, -1); }

// Guests are told apart by their OwnerPlayer component. The result is the world's own subset, not
// a copy.
Subset& OstrelSystem::GetResidents(World& world, bool includeFriend) {
    return includeFriend
               ? world.GetSubSet(ComponentType::Resident)
               : world.GetSubSet(
                     Filter::And(ComponentType::Resident).Nor(ComponentType::OwnerPlayer));
}

// A ruler who waits for another town to call still counts. The ruler of a friend, who is here as a
// guest, does not.
Entity* OstrelSystem::GetKing(World& world) {
    // A reference to the member, so the assignments below also store the result for the next call.
    // While the stored ruler is alive no search is made.
    Entity*& king = world.system<OstrelSystem>().king_;
    if (IsAlive(king)) return king;
    king = nullptr;
    for (Entity& e : GetResidents(world, false))
        if (Rules(e)) return king = &e;
    for (Entity* e : world.system<RelocationSystem>().relocators())
        if (IsAlive(e) && Rules(*e)) return king = e;
    return nullptr;
}

int OstrelSystem::CountResidnets(World& world, bool includeFriend) {
    return GetResidents(world, includeFriend).count();
}

int OstrelSystem::GetMaxResidents(World& world) {
    int sum = 0;
    for (const Entity* town : Towns(world)) sum += TownSystem::GetMaxResidents(town);
    return sum;
}

int OstrelSystem::CountHouseowner(World& world) {
    return CountResidents(world, true, [](Entity& e) { return LandSystem::IsHouseowner(&e); });
}

int OstrelSystem::CountResidentHasSkill(World& world, int skillDataId) {
    return CountResidents(world, true, [&](Entity& e) {
        const SkillComponent* skill = e.findSkill();
        return skill && Contains(skill->dataIds, skillDataId);
    });
}

// The threshold is included: with 30, a rate of 30 counts and 31 does not. Guests are counted too.
int OstrelSystem::CountResidentLowParameter(World& world, int paramId, int lowRateThreshold) {
    return CountResidents(
        world, true, [&](Entity& e) { return Param::GetRate(&e, paramId) <= lowRateThreshold; });
}

bool OstrelSystem::IsRecruited(World& world, const JobData& job) {
    // Guests are left out here, whereas the overload for a job group includes them. A guest alone
    // can therefore make a group count as recruited, but not a job.
    return CountResidents(world, false,
                          [&](Entity& e) { return e.hasHuman() && e.human().jobId == job.id; });
}

bool OstrelSystem::IsRecruited(World& world, const JobGroupData& jobGroup) {
    return CountResidents(world, true, [&](Entity& e) {
        return e.hasHuman() && e.human().job().group == jobGroup.id;
    });
}

int OstrelSystem::CountRecruitedJobs(World& world) {
    // One mark per job, indexed by job id, so several residents with the same job count once:
    // three with job 2 and one with job 5 give 2.
    std::vector<char> met(size_t(Data::jobData.size()));
    for (const Entity& e : GetResidents(world, false))
        if (e.hasHuman()) met[e.human().jobId] = true;
    return int(std::ranges::count(met, true));
}

int OstrelSystem::CountFacilities(World& world, int mapChipDataId) {
    int count = 0;
    for (const Entity* town : Towns(world))
        count += world.system<TownSystem>().CountFacilities(town, mapChipDataId);
    return count;
}

// Counts cells, not things: a finished building of 2 by 2 cells adds 4 to its kind. Whoever wants
// the number of buildings must divide by the unit size, as CountBuilt does. Chips under
// construction are left out. The index is the id of the chip data.
std::vector<int> OstrelSystem::CountBuiltCells(World& world) {
    std::vector<int> cells(size_t(Data::mapChipData.size()));
    world
        .GetSubSet(Filter::And(ComponentType::MapChip, ComponentType::Facility)
                       .Nor(ComponentType::Construction))
        .Each([&](Entity&, MapChipComponent& chip) { cells[chip.dataId]++; });
    return cells;
}
// The id is the only condition, so this also finds kinds that CountBuiltMapChipAll leaves out.
int OstrelSystem::CountBuiltMapChip(World& world, int mapChipDataId) {
    return CountBuilt(world, [=](const MapChipData& chip) { return chip.id == mapChipDataId; });
}
int OstrelSystem::CountBuiltMapChipAll(World& world) { return CountBuilt(world, Counts); }

int OstrelSystem::CountTreasureStock(World& world) {
    int count = 0;
    // The first member decides for the whole block. An empty block, or one whose first member is
    // dead, adds nothing; in a block that passes, the stock of each live member is summed.
    for (const Entity* block : world.system<BlockSystem>().SearchBlocks([](const Entity& block) {
             const Entities& members = block.block().entities;
             return !members.empty() && IsAlive(members[0]) &&
                    IsStoreOf(*members[0], Param::Treasure);
         }))
        for (Entity* member : block->block().entities)
            if (IsAlive(member)) count += Param::GetValue(member, Param::Treasure);
    return count;
}

int OstrelSystem::CountItemStock(World& world) {
    int count = 0;
    // Goes through the towns, so a store counts only if WarehouseSystem lists it for one of them.
    for (const Entity* town : Towns(world))
        for (Entity* store : world.system<WarehouseSystem>().Warehouses(town, Param::Item))
            count += Param::GetValue(store, Param::Item);
    return count;
}

void OstrelSystem::OnDestructMapChips(const Entities& chips, bool) {
    // `extras` holds plain pointers to stores, and a destroyed one must leave the list or the
    // realm's parameters would keep pointing at it.
    Entities& stores = parameter().extras;
    // The chips are still alive when this event arrives, which lets IsStoreOf read their data.
    // std::erase returns how many entries it removed, so a stamina store that was not in the list
    // is passed over without a log line.
    for (const Entity* chip : chips)
        if (IsAlive(chip) && IsStoreOf(*chip, Param::Stamina) && std::erase(stores, chip) > 0)
            Log::Info(
                fmt::format("王国の追加パラメータから {} を削除", chip->mapChip().GetData().name));
}

}  // namespace game
