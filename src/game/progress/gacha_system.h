#pragma once
#include <map>
#include <span>
#include <vector>

#include "game/data/gacha_data.h"
#include "game/data/gacha_prize.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;

// The lottery, and its button in the town. Four kinds draw from tables of their own; the friends'
// draw is one of the four each time.
class GachaSystem final : public BaseSystem {
  public:
    enum LotCount { One = 1, Ten = 10 };
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    // The tables whose records each lottery draws.
    static const std::map<GachaType, std::vector<int>> GachaTypePrizeTable;
    static GachaType DataTypeToGachaType(int type);       // −1: there is none of that number
    static BaseTable* GetGachaDataArray(GachaType type);  // when it runs; null: never

    static int GetBaseCoinCost(GachaType type, int count);
    static int GetCoinCost(GachaType type, int count);   // after discounts
    static int DataTypeToGachaCurrency(GachaType type);  // −1: there is no such lottery
    static std::span<const LotCount> DataTypeToGachaLotCount(GachaType type);

    static BaseGacha* GetDuringGachaData(GachaType type);  // what runs today, or null
    static std::string GetGachaExplainText(GachaType type);
    // Before anybody pays: whether a draw would find a prize.
    static bool CanLot(GachaType type);
    // Only draws: the caller hands the prizes over.
    static std::vector<GachaPrize> Lot(GachaType type, int count, bool isFriendGacha = false);
    // All that can come, some more than once.
    static std::vector<GachaPrize> GetPossiblePrizeList(GachaType type, bool isFriendGacha = false);
    static int GetPrizeEarnNum(const GachaPrize& prize);  // pieces that one prize brings

  private:
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);
};

}  // namespace game
