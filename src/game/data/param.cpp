/*
 * Reads and changes the parameters of an entity with its bonuses applied. Each lookup goes through
 * Find, which answers null instead of failing, so callers need not know which parameters an entity
 * has. Bonuses are worked out on each read and are not stored in the maximum; SetValue and
 * AddValue pass the raised maximum to Parameter, which does the clamping. For a limited parameter
 * a bonus raises the maximum, for an unlimited one it raises the value.
 */
#include "game/data/param.h"

#include <algorithm>
#include <array>
#include <functional>

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/facility_data.h"
#include "game/data/job_data.h"
#include "game/data/parameter.h"
#include "game/ecs/components/equip_component.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/owner_player_component.h"
#include "game/ecs/components/parameter_component.h"
#include "game/ecs/entity.h"

namespace game {
namespace {

constexpr int NO_LIMIT = Parameter::NO_LIMIT;

// Holds every id at its own index, so GetMatchsParams can return a single id as a span over
// storage that outlives the call.
constexpr auto kSingles = [] {
    std::array<int, Param::End> ids{};
    for (int id = 0; id < Param::End; id++) ids[id] = id;
    return ids;
}();

Parameter* Find(const Entity* e, int paramId) {
    if (!IsAlive(e)) return nullptr;
    const ParameterComponent* component = e->findParameter();
    return component ? component->Get(paramId) : nullptr;
}

// The level of a worn piece. Guests have levels of their own; for opponents in the arena it is a
// fixed level. For all others it is the level of the kind.
int WornLevel(const Entity& e, const EquipData& equip, size_t slot) {
    // equipLevels runs parallel to the worn dataIds, hence the lookup by slot. This test comes
    // first, so an owner's levels win over the other two rules.
    if (const OwnerPlayerComponent* owner = e.findOwnerPlayer()) return owner->equipLevels[slot];
    if (e.hasHuman() && !e.hasAlly()) return equip.pvpOpponentEquipLevel;
    return equip.level();
}

int EquipmentBonus(const Entity& e, int paramId) {
    const List<int>& worn = e.equip().dataIds;
    int bonus = 0;
    for (size_t slot = 0; slot < worn.size(); slot++) {
        const EquipData& equip = Data::equipData.Get(worn[slot]);
        const Ints* gain = equip.GetParam(paramId);
        // A piece whose numbers for this parameter are all 0 is skipped before its level and value
        // are worked out.
        if (!gain || std::ranges::none_of(*gain, std::identity())) continue;  // as for most
        bonus += EquipData::GetParamValue(&e, equip, paramId, WornLevel(e, equip, slot));
    }
    return bonus;
}

int StrengthFromNeighbours(const FacilityComponent& facility) {
    return facility.GetAroundEffectValue(FacilityAroundEffect::CategoryHpMax, -1);
}

}  // namespace

std::span<const int> Param::GetMatchsParams(int paramId) {
    // The groups are slices of this array, so its order matters: the first 3 are HP, MP and
    // Energy, the next 4 Attack to Luck, the last 5 Intelligence to Love.
    std::span all = PARAM_IDS_FOR_HUMAN_AVERAGE_LEVEL;
    switch (paramId) {
        case Param3:
            return all.subspan(0, 3);
        case Param4:
            return all.subspan(3, 4);
        case Param5:
            return all.subspan(7, 5);
        case ParamAll:
            return all;
    }
    // The group ids are themselves below End, so they have to be handled before this point. An
    // unknown id gives an empty span, and a loop over it does nothing.
    if (paramId < 0 || paramId >= End) return {};
    return std::span(kSingles).subspan(size_t(paramId), 1);
}

Parameter* Param::Get(Entity* e, int paramId) { return Find(e, paramId); }
const Parameter* Param::Get(const Entity* e, int paramId) { return Find(e, paramId); }

int Param::GetMaxValue(const Entity* e, int paramId, int defaultValue) {
    const Parameter* parameter = Get(e, paramId);
    if (!parameter) return defaultValue;
    if (!parameter->hasMaxValue()) return NO_LIMIT;
    int max = parameter->maxValue();
    // An entity with equipment returns here, so the neighbour effect below applies only to
    // facilities without it.
    if (e->hasEquip()) return max + EquipmentBonus(*e, paramId);
    if (const FacilityComponent* facility = e->findFacility(); facility && paramId == HP) {
        if (!Data::facilityData.Get(facility->dataId).Check(FacilityData::FLAG_NO_AROUND_EFFECT))
            max = max * (100 + StrengthFromNeighbours(*facility)) / 100;
    }
    return max;
}

int Param::GetValue(const Entity* e, int paramId, int defaultValue) {
    const Parameter* parameter = Get(e, paramId);
    if (!parameter) return defaultValue;
    int value = parameter->value();
    // Only unlimited parameters get the bonus here. For the others it is already in GetMaxValue,
    // and adding it here too would count it twice.
    if (!parameter->hasMaxValue() && e->hasEquip()) value += EquipmentBonus(*e, paramId);
    // Life skips the limits below, so callers can see a value under 0.
    if (paramId == Life) return value;
    // The order of min and max matters if a bonus pushes the maximum below 0: the result is then
    // 0, whereas std::clamp would get crossed bounds.
    return std::max(std::min(value, GetMaxValue(e, paramId, 0)), 0);
}

int Param::GetRate(const Entity* e, int paramId) {
    const Parameter* parameter = Get(e, paramId);
    if (!parameter || !parameter->hasMaxValue()) return 0;
    int value = parameter->value(), max = GetMaxValue(e, paramId);
    if (max == 0) return 0;
    int rate = int(std::clamp<int64_t>(int64_t(value) * 100 / max, 0, 100));
    // Keeps a small rest visible: 1 of 500 would round down to 0 and look empty, so it gives 1.
    return rate == 0 && value >= 1 ? 1 : rate;
}

void Param::SetValue(Entity* e, int paramId, int value, bool force) {
    if (Parameter* parameter = Get(e, paramId))
        parameter->Set(value, GetMaxValue(e, paramId), force);
}

int Param::AddValue(Entity* e, int paramId, int value) {
    Parameter* parameter = Get(e, paramId);
    // If the entity lacks the parameter, nothing fits, so the whole amount goes back to the
    // caller. SubValue likewise reports all of it as missing.
    return parameter ? parameter->Add(value, GetMaxValue(e, paramId)) : value;
}

int Param::SubValue(Entity* e, int paramId, int value) {
    Parameter* parameter = Get(e, paramId);
    return parameter ? parameter->Sub(value) : value;
}

// Fills up to the maximum with bonuses, unlike Parameter::Full, which stops at the stored one.
void Param::Full(Entity* e, int paramId) { SetValue(e, paramId, GetMaxValue(e, paramId)); }

int Param::AverageHumanParamLevels(const Entity* e) {
    if (!e->hasHuman()) return 1;
    int sum = 0;
    for (int id : PARAM_IDS_FOR_HUMAN_AVERAGE_LEVEL) sum += e->parameter()[id].level();
    // Rounds down: a sum of 47 over the 12 parameters gives 3. The lower bound of 1 matches the
    // answer for entities that are not human.
    return std::max(sum / int(std::size(PARAM_IDS_FOR_HUMAN_AVERAGE_LEVEL)), 1);
}

}  // namespace game
