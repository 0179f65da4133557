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

// The lottery, and its button in the town. Four kinds have prize tables of their own. Each draw of
// the fifth kind, for friends, uses one of these four.
class GachaSystem final : public BaseSystem {
  public:
    enum LotCount { One = 1, Ten = 10 };
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    // The tables from which each lottery takes its prizes.
    static const std::map<GachaType, std::vector<int>> GachaTypePrizeTable;
    static GachaType DataTypeToGachaType(int type);       // −1: no lottery has this number
    static BaseTable* GetGachaDataArray(GachaType type);  // the days on which it runs; null: never

    static int GetBaseCoinCost(GachaType type, int count);
    static int GetCoinCost(GachaType type, int count);   // after discounts
    static int DataTypeToGachaCurrency(GachaType type);  // −1: there is no such lottery
    static std::span<const LotCount> DataTypeToGachaLotCount(GachaType type);

    static BaseGacha* GetDuringGachaData(GachaType type);  // the lottery of today, or null
    static std::string GetGachaExplainText(GachaType type);
    // Whether there is a prize to draw. Call it before the player pays.
    static bool CanLot(GachaType type);
    // Only chooses the prizes. The caller gives them to the player.
    static std::vector<GachaPrize> Lot(GachaType type, int count, bool isFriendGacha = false);
    // All possible prizes. Some are listed more than once.
    static std::vector<GachaPrize> GetPossiblePrizeList(GachaType type, bool isFriendGacha = false);
    static int GetPrizeEarnNum(const GachaPrize& prize);  // the number of pieces in one prize

  private:
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);
};

}  // namespace game
