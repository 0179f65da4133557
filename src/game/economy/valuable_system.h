#pragma once
#include "game/ecs/system.h"

namespace game {
class Subset;

// Treasures of the realm and the good they do: the sum of a kind over all pieces in stock.
class ValuableSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    // `type` is one of ValuableData::BonusType; 0 for any other number.
    static int GetSpEffect(int type);
    static int GetOldSpEffect(int type);  // before the latest change of a stock
    static void ResetEffectList(int type);
    static void OnBeforeChangeValuableStock(int type);
    static void OnAfterChangedValuableStock(int type);

  private:
    static int TotalEffect(int type);
    static void ApplyEffectDifferenceToTargets(int type, int diff);
};

// ---- What a treasure does for people
// All who live in the realm, but for the characters of other players.
Subset& GetTargetResidents();
void ApplyResidentsParamValueUp(int paramId, int diff);
void ApplyResidentsParamMaxValueUp(int paramId, int diff);

namespace AppData {
// A price in diamonds after the discount of the treasures; never below 1.
int DiscountCoinCost(int cost);
}  // namespace AppData

}  // namespace game
