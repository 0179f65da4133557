#include "game/economy/valuable_system.h"

#include <algorithm>
#include <array>

#include "game/data/data.h"
#include "game/data/valuable_data.h"

namespace game {
namespace {

constexpr int kUnknown = -1;  // to be summed up when somebody asks

using Effects = std::array<int, ValuableData::VALUABLE_TYPE_END>;
constexpr Effects AllUnknown() {
    Effects effects{};
    effects.fill(kUnknown);
    return effects;
}
Effects effects = AllUnknown(), oldEffects{};

bool IsKind(int type) { return type >= 0 && type < ValuableData::VALUABLE_TYPE_END; }

}  // namespace

void ValuableSystem::Init(World&) { effects.fill(kUnknown); }

int ValuableSystem::GetSpEffect(int type) {
    if (!IsKind(type)) return 0;
    int& effect = effects[type];
    if (effect == kUnknown) effect = TotalEffect(type);
    return effect;
}

int ValuableSystem::TotalEffect(int type) {
    int total = 0;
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
    oldEffects[type] = GetSpEffect(type);
    ResetEffectList(type);
}

void ValuableSystem::OnAfterChangedValuableStock(int type) { GetSpEffect(type); }

int AppData::DiscountCoinCost(int cost) {
    int percent = ValuableSystem::GetSpEffect(ValuableData::VALUABLE_TYPE_DIA_COST_DOWN);
    return std::max((100 - percent) * cost / 100, 1);
}

}  // namespace game
