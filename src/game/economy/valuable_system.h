#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Treasures of the realm and their bonuses. A bonus is the sum over all treasures in stock.
class ValuableSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    // `type` is one of ValuableData::BonusType; 0 for any other number.
    static int GetSpEffect(int type);
    static int GetOldSpEffect(int type);  // before the last change of the stock
    static void ResetEffectList(int type);
    static void OnBeforeChangeValuableStock(int type);
    static void OnAfterChangedValuableStock(int type);

  private:
    static int TotalEffect(int type);
    static void ApplyEffectDifferenceToTargets(int type, int diff);
};

// ---- Bonuses for people
// All residents of the realm, except characters of other players.
Subset& GetTargetResidents();
void ApplyResidentsParamValueUp(int paramId, int diff);
void ApplyResidentsParamMaxValueUp(int paramId, int diff);

namespace AppData {
// The price in diamonds after the discount from treasures; at least 1.
int DiscountCoinCost(int cost);
}  // namespace AppData

}  // namespace game
