/*
 * Adds up the bonuses of all treasures in stock and passes changes on to people and buildings. The
 * sums are kept for the whole program and computed when first asked for. A change of stock has to
 * stand between OnBeforeChangeValuableStock, which saves the old sum and forgets the current one,
 * and OnAfterChangedValuableStock, which applies the difference.
 */
#include "game/economy/valuable_system.h"

#include <algorithm>
#include <array>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/param.h"
#include "game/data/parameter.h"
#include "game/data/valuable_data.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/town/relocation_system.h"

namespace game {
namespace {

constexpr int kUnknown = -1;  // the sum is computed on demand

using Effects = std::array<int, ValuableData::VALUABLE_TYPE_END>;
constexpr Effects AllUnknown() {
    Effects effects{};
    // A plain zero would pass for a sum that is already computed.
    effects.fill(kUnknown);
    return effects;
}
Effects effects = AllUnknown(), oldEffects{};

// Guards the arrays, since callers may pass any number as a type.
bool IsKind(int type) { return type >= 0 && type < ValuableData::VALUABLE_TYPE_END; }

}  // namespace

// The sums outlive a world, so those of the last one must be dropped.
void ValuableSystem::Init(World&) { effects.fill(kUnknown); }

int ValuableSystem::GetSpEffect(int type) {
    if (!IsKind(type)) return 0;
    int& effect = effects[type];
    if (effect == kUnknown) effect = TotalEffect(type);
    return effect;
}

int ValuableSystem::TotalEffect(int type) {
    int total = 0;
    // Each piece counts: two treasures worth 5 and one worth 3 give 13.
    for (const ValuableData& valuable : Data::valuableData)
        if (valuable.bonusType == type) total += valuable.stock() * valuable.GetBonusValue();
    return total;
}

int ValuableSystem::GetOldSpEffect(int type) { return IsKind(type) ? oldEffects[type] : 0; }

void ValuableSystem::ResetEffectList(int type) {
    if (IsKind(type)) effects[type] = kUnknown;
}

void ValuableSystem::OnBeforeChangeValuableStock(int type) {
    if (!IsKind(type)) return;
    // Must run while the stock still has its old number; the sum may be computed only now. The
    // reset then makes the next reader count the new stock.
    oldEffects[type] = GetSpEffect(type);
    ResetEffectList(type);
}

// Some bonuses are stored in parameters of people and buildings, so these change by the difference.
// All other bonuses are read from here.
void ValuableSystem::OnAfterChangedValuableStock(int type) {
    // From 10 to 15 the targets get 5, and from 15 to 10 they get −5. Without a difference nobody
    // is touched.
    if (int diff = GetSpEffect(type) - GetOldSpEffect(type))
        ApplyEffectDifferenceToTargets(type, diff);
}

void ValuableSystem::ApplyEffectDifferenceToTargets(int type, int diff) {
    struct Carried {
        int type, paramId;
        bool maximum;
    };
    constexpr Carried kCarried[] = {
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP, Param::HP, true},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_MP_UP, Param::MP, true},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_MAX_ENERGY_UP, Param::Energy, true},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_ATTACK_UP, Param::Attack, false},
        {ValuableData::VALUABLE_TYPE_ALL_RESIDENTS_DEFENSE_UP, Param::Defense, false},
    };
    using ComponentType::MapChip, ComponentType::Facility;
    // Types that are not in the table change no one here.
    if (auto* row = std::ranges::find(kCarried, type, &Carried::type); row != std::end(kCarried))
        row->maximum ? ApplyResidentsParamMaxValueUp(row->paramId, diff)
                     : ApplyResidentsParamValueUp(row->paramId, diff);
    // Buildings get the difference on both values, the maximum first: with 10 more, 40 of 100
    // becomes 50 of 110. Some kinds are exempt by their flag.
    if (type == ValuableData::VALUABLE_TYPE_ALL_FACILITIES_HP_UP)
        for (Entity& e : Worlds::Instance().Main.GetSubSet(
                 Filter::And(MapChip, Facility, ComponentType::Parameter)))
            if (!e.facility().GetData().Check(FacilityData::FLAG_NO_VALUABLE_EFFECT))
                if (auto* hp = Param::Get(&e, Param::HP)) hp->AddMaxValue(diff), hp->Add(diff);
}

Subset& GetTargetResidents() {
    return Worlds::Instance().Main.GetSubSet(
        Filter::And(ComponentType::Resident).Nor(ComponentType::OwnerPlayer));
}

// … and people who wait at the removal men's, since they will live in a town again.
template <class Change>
static void ChangeParameter(int paramId, Change change) {
    auto apply = [&](Entity& e) {
        // Those without this parameter are passed over.
        if (auto* parameter = Param::Get(&e, paramId)) change(*parameter);
    };
    for (Entity& e : GetTargetResidents()) apply(e);
    for (Entity* e : Worlds::Instance().Main.system<RelocationSystem>().relocators()) apply(*e);
}

void ApplyResidentsParamValueUp(int paramId, int diff) {
    ChangeParameter(paramId, [=](Parameter& parameter) { parameter.Add(diff); });
}

void ApplyResidentsParamMaxValueUp(int paramId, int diff) {
    ChangeParameter(paramId, [=](Parameter& parameter) { parameter.AddMaxValue(diff); });
}

int AppData::DiscountCoinCost(int cost) {
    int percent = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_DIA_COST_DOWN);
    // Multiplies before dividing, so little is lost: 20 percent off 7 gives 560 / 100, which is 5.
    // A price of 1 would become 0 and is raised to 1.
    return std::max((100 - percent) * cost / 100, 1);
}

}  // namespace game
