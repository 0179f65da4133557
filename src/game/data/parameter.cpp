/*
 * Implements a single parameter, the set that holds an owner's parameters, and the functions that
 * build the first set for each kind of owner. A Parameter keeps a value, a level and experience,
 * each with its own limit, and its changing methods report what did not fit or was missing. The
 * builders read their numbers from the data tables, so those must be loaded first. NO_LIMIT marks
 * a maximum that does not apply, and code that scales or fills by a maximum checks for it
 * beforehand.
 */
#include "game/data/parameter.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "game/data/data.h"
#include "game/data/define.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/material_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/data/rank_data.h"
#include "game/data/valuable_data.h"
#include "game/data/warehouse_data.h"
#include "game/economy/valuable_system.h"
#include "graphics/graph.h"

namespace game {
namespace {

constexpr int NO_LIMIT = Parameter::NO_LIMIT;

int Percent(int value, int max) {
    // The caller must rule out a max of 0. The product is made in 64 bits because a large value
    // times 100 does not fit an int.
    return int(std::clamp<int64_t>(int64_t(value) * 100 / max, 0, 100));
}

}  // namespace

const char* Parameter::name() const { return Param::Names[id_]; }

int Parameter::rate() const {
    return hasMaxValue() && maxValue() != 0 ? Percent(value(), maxValue()) : 0;
}

int Parameter::levelRate() const {
    return hasMaxLevel() && maxLevel_ != 0 ? Percent(level_, maxLevel_) : 0;
}

int Parameter::expRate() const {
    int rate = maxExp_ != 0 && hasMaxExp() ? Percent(exp_, maxExp_) : 0;
    // Any experience at all shows as at least 1: with 1 of 500 the rate is 0, and the comparison
    // then yields 1.
    return rate != 0 ? rate : exp_ > 0;
}

void Parameter::Set(int value, int maxValue, bool force) {
    // The limit comes from the caller, not from maxValue_, so that Param::SetValue can include
    // bonuses. A limit of 0 or less, or force, stores the value as it is.
    value_ = maxValue > 0 && !force ? std::clamp(value, 0, maxValue) : value;
}

int Parameter::Add(int value, int maxValue) {
    int64_t sum = int64_t(value_) + value;  // a purse without a limit could overflow
    value_ = int(maxValue > 0 ? std::clamp<int64_t>(sum, 0, maxValue) : sum);
    // Returns the part that did not fit: 90 plus 25 with a limit of 100 stores 100 and returns 15.
    // A negative amount that goes below 0 returns a negative rest.
    return int(sum - value_);
}

int Parameter::Sub(int value) {
    int rest = value_ - value;
    // Limited parameters stop at 0 and return the shortfall: 3 minus 5 stores 0 and returns 2.
    // Unlimited ones may go below 0 and return 0.
    value_ = hasMaxValue() ? std::max(rest, 0) : rest;
    return value_ - rest;
}

void Parameter::AddMaxValue(int value) {
    // A parameter without a maximum stays without one.
    if (hasMaxValue()) maxValue_ += value;
}

int Parameter::AddLevel(int level) {
    if (level_ >= maxLevel_) return 0;
    int before = level_;
    SetLevel(level_ + level);
    // Returns the levels really gained: from level 8 of 10, adding 5 gives 10 and returns 2.
    return level_ - before;
}

int Parameter::SubLevel(int level) {
    int rest = level_ - level;
    // The lower bound is 0 here but 1 in SetLevel, so subtracting can reach a level that setting
    // cannot.
    level_ = std::max(std::min(rest, maxLevel_), 0);
    // The shortfall is negative here, unlike in Sub: level 3 minus 5 gives level 0 and returns -2.
    return rest - level_;
}

void Parameter::SetLevel(int level) { level_ = std::max(std::min(level, maxLevel_), 1); }

void Parameter::AddMaxLevel(int value) {
    if (hasMaxLevel()) maxLevel_ += value;
}

void Parameter::Full() {
    if (hasMaxValue()) value_ = maxValue_;
}

ParamSet& ParamSet::Add(int id, int value, int maxValue, int level, int maxLevel, int exp,
                        int maxExp) {
    // The first entry for an id wins; adding it again changes neither its value nor its limits.
    // Ids therefore stay unique within a set.
    if (!ContainsId(id))
        parameters_.emplace_back(id, value, maxValue, level, maxLevel, exp, maxExp);
    present_ = true;
    return *this;
}

Parameter* ParamSet::Get(int id) {
    // Most owners have the same parameters in the same order. So a parameter is usually at the same
    // index as for the last owner.
    static std::array<uint8_t, Param::End> places{};
    if (id < 0 || id >= Param::End) return nullptr;
    // The hint is shared by all sets and may be wrong for this one. The test of size and id below
    // catches that, so a wrong hint costs only a scan, which then updates it.
    uint8_t& place = places[id];
    if (place < parameters_.size() && parameters_[place].id() == id) return &parameters_[place];
    for (size_t i = 0; i < parameters_.size(); i++)
        if (parameters_[i].id() == id) return place = uint8_t(i), &parameters_[i];
    return nullptr;
}

Parameter& ParamSet::operator[](int id) {
    // For callers that rely on the parameter being there: a missing one throws here, while Get
    // returns null.
    if (Parameter* parameter = Get(id)) return *parameter;
    throw std::out_of_range(fmt::format("no parameter {} here", id));
}

std::string ParamSet::ToString() const {
    std::string text;
    for (const Parameter& parameter : parameters_)
        text += fmt::format("{}\tid = {}\n\tValue = {}\n\tMaxValue = {}\n\tRate = {}",
                            text.empty() ? "" : "\n", parameter.id(), parameter.value(),
                            parameter.maxValue(), parameter.rate());
    return text;
}

ParamSet CreateTownParamSet() {
    ParamSet set;
    // Rank starts at level 1 with no top level, and the experience it needs first is taken from
    // the record with id 2.
    set.Add(Param::Rank, 1, 99, 1, NO_LIMIT, 0, Data::rankData.Get(2).exp);
    set.Add(Param::Grass, Define::INITIAL_GRASS, Define::INITIAL_MAX_GRASS);
    set.Add(Param::Wood, Define::INITIAL_WOOD, Define::INITIAL_MAX_WOOD);
    set.Add(Param::Food, Define::INITIAL_FOOD, Define::INITIAL_MAX_FOOD);
    set.Add(Param::Iron, Define::INITIAL_IRON, Define::INITIAL_MAX_IRON);
    set.Add(Param::MagicStone, Define::INITIAL_MAGIC_STONE, Define::INITIAL_MAX_MAGIC_STONE);
    return set;
}

static void AddStockParameter(ParamSet& set, const MapChipData& chip) {
    const FacilityData& facility = chip.facilityData();
    // The category decides which table facility.dataId refers to: a warehouse, a material or an
    // item. Categories without a case get no stock parameter.
    switch (chip.category) {
        case MapChipData::CATEGORY_WAREHOUSE: {
            const WarehouseData& warehouse = Data::warehouseData.Get(facility.dataId);
            // The material type serves directly as the parameter id.
            set.Add(warehouse.materialType, 0, warehouse.capacity);
            break;
        }
        case MapChipData::CATEGORY_MATERIAL_PLACE:
            set.Add(Data::materialData.Get(facility.dataId).GetParamId(), 0, facility.minHp);
            break;
        case MapChipData::CATEGORY_TOWN_HALL: {
            const RankData& rank = Data::rankData.Get(1);
            // Stamina starts full and its stock empty, both sized by the record of rank 1.
            set.Add(Param::Stamina, rank.staminaCapacity, rank.staminaCapacity);
            set.Add(Param::StaminaStock, 0, rank.staminaPumpCapacity);
            break;
        }
        case MapChipData::CATEGORY_STAMINA_PUMP:
            set.Add(Param::StaminaStock, 0, facility.minProductCapacity);
            break;
        case MapChipData::CATEGORY_PASTURE:
            set.Add(Param::Animal, 0, 1);
            break;
        case MapChipData::CATEGORY_MINE:
        case MapChipData::CATEGORY_ENEMY_GENERATOR:
            // A deposit starts full, unlike the stores above, which start empty.
            set.Add(Param::Deposit, facility.minProductCapacity, facility.minProductCapacity);
            break;
        case MapChipData::CATEGORY_COIN_BOX:
            if (const ItemData* item = Data::itemData.Find(facility.dataId))
                if (auto coin = ItemData::ItemDataToCoinType(*item))
                    set.Add(Param::GoldCoin + int(*coin), 0, NO_LIMIT);
            break;
    }
}

ParamSet CreateParamSet(const MapChipData& data, int limitLevel) {
    const FacilityData& facility = data.facilityData();
    int hp = data.GetMaxHp(limitLevel);
    // The bonus is added before the set is built, so it raises both the current HP and the
    // maximum.
    if (!facility.Check(FacilityData::FLAG_NO_VALUABLE_EFFECT))
        hp += ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_ALL_FACILITIES_HP_UP);
    ParamSet set;
    set.Add(Param::HP, hp, hp);
    AddStockParameter(set, data);
    // Compares addresses, since the null record is one shared object; a chip without a real
    // facility gets no use count.
    if (&facility != &FacilityData::nullData()) {
        int uses = facility.GetUseCountLimit(0);
        // A limit of 0 in the data means unlimited use, so it must not be stored as a maximum of
        // 0.
        set.Add(Param::UseCount, 0, uses == 0 ? NO_LIMIT : uses);
    }
    return set.Add(Param::Vitality, data.harvestHpMax(), data.harvestHpMax());
}

static ParamSet CreateHuman(const JobData& data, auto levelOf) {
    ParamSet set;
    for (int id : JobData::PARAM_IDS) {
        int level = levelOf(id);
        // Level 1 gives the initial value, hence level - 1: initial 20 with a raise of 3 gives 32
        // at level 5.
        int value = data.GetParamInitValue(id) + data.GetParamRaiseValue(id) * (level - 1);
        // Parameters with a maximum start full, as the value is also the limit. The others get
        // NO_LIMIT and hold just the value.
        set.Add(id, value, JobData::ParamHasMaxValue(id) ? value : NO_LIMIT, level,
                data.GetParamMaxLevel(id), 0, data.GetParamNeedExp(id, level));
    }
    set.Add(Param::Life, data.life, NO_LIMIT);
    set.Add(Param::Potential, 0, NO_LIMIT, 1, 99, 0, 100);
    return set.Add(Param::InhertNum, 0, NO_LIMIT);
}

ParamSet CreateParamSet(const JobData& data, int rateBaseLevel, int rateBaseMaxLevel) {
    // The same percentage applies to each parameter, so a job keeps its strengths in proportion at
    // any base level.
    int percent = Graph::Easing(1, 80, rateBaseMaxLevel, rateBaseLevel, 0);
    return CreateHuman(data, [&](int id) {
        int level = data.GetParamHighestLevel(id) * percent / 100;
        // Rounding down can give 0: a highest level of 60 at 1 percent does so. The lower bound
        // lifts it to 1, where the value formula starts.
        return std::max(std::min(level, data.GetParamMaxLevel(id)), 1);
    });
}

ParamSet CreateAdventurerParamSet(const JobData& data, int level) {
    // Each parameter gets the same level, whatever the job's highest levels are.
    return CreateHuman(data, [=](int) { return level; });
}

ParamSet CreateParamSet(const MonsterData& data, int level) {
    ParamSet set;
    for (int id : MonsterData::PARAM_IDS) {
        int value = data.GetParameter(id, level);
        // Only HP and MP are used up and refilled, so they get a maximum equal to the value.
        set.Add(id, value, id == Param::HP || id == Param::MP ? value : NO_LIMIT);
    }
    return set;
}

// The maximum is 0 as well, and rate() gives 0 for that instead of dividing by it.
ParamSet CreateOstrelParamSet() { return ParamSet().Add(Param::Stamina, 0, 0); }

ParamSet CreateEggParamSet(const MonsterData&) {
    ParamSet set;
    // The four tendencies start even at 0 and share one maximum.
    for (int id : {Param::Offensive, Param::Defensive, Param::Average, Param::Special})
        set.Add(id, 0, Define::EGG_PARAMETER_MAX);
    return set;
}

}  // namespace game
