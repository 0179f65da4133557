#pragma once
#include "game/data/item_data.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

// Boxes that keep the gold, silver and copper of a town, each one kind.
class CoinSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using CoinType = ItemData::CoinType;

    void DrawDynamic(Graphics& g) override;

    Entities SearchCoinBoxes(const Entity* town, CoinType type) const;
    int AddDepositToTown(Entity* town, const ItemData& coin, int value);  // what did not fit
    bool SubDepositFromTown(Entity* town, const ItemData& coin, int value);
    int GetTownDeposit(const Entity* town, const ItemData& coin) const;
    bool CheckTownDeposit(const Entity* town, const ItemData& coin, int value) const {
        return GetTownDeposit(town, coin) >= value;
    }

    // Of one box; coins of another kind do not fit.
    static void AddDeposit(Entity& box, const ItemData& coin, int value);
    static void SubDeposit(Entity& box, const ItemData& coin, int value);
    static int GetDeposit(const Entity& box);
    static int GetCoinParamId(const MapChipData& chip);  // −1: it is no such box
};

}  // namespace game
