#pragma once
#include <set>
#include <utility>

#include "game/data/item_data.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct MapChipData;

// Boxes that store the gold, silver and copper coins of a town. Each box takes one kind. Coins in
// the streets and stores of the town fly into them.
class CoinSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using CoinType = ItemData::CoinType;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(Graphics& g) override;  // called by StockSystem, so that boards cover it
    bool NeedsDrawDynamic() override { return false; }

    Entities SearchCoinBoxes(const Entity* town, CoinType type) const;
    int AddDepositToTown(Entity* town, const ItemData& coin, int value);  // returns the rest
    bool SubDepositFromTown(Entity* town, const ItemData& coin, int value);
    int GetTownDeposit(const Entity* town, const ItemData& coin) const;
    bool CheckTownDeposit(const Entity* town, const ItemData& coin, int value) const {
        return GetTownDeposit(town, coin) >= value;
    }

    // For one box. It takes no coins of another kind.
    static void AddDeposit(Entity& box, const ItemData& coin, int value);
    static void SubDeposit(Entity& box, const ItemData& coin, int value);
    static int GetDeposit(const Entity& box);
    static int GetCoinParamId(const MapChipData& chip);  // −1: the chip is not a box for coins

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void OnProjectileImpact(Entity* e);

    Entity* ChooseBox(const Entity* town, CoinType type) const;  // random; null: the town has none
    void CollectFromStreets();
    void CollectFromStores();
    void TellThatBoxIsMissing(const Entity& town, CoinType type);

    Entities boxes_;                                             // rebuilt: the boxes of all towns
    std::set<std::pair<const Entity*, CoinType>> missingBoxes_;  // the player was told
    int loopCounter_ = 0;
};

}  // namespace game
