#pragma once
#include <vector>

#include "game/economy/trade.h"
#include "game/game.h"
#include "game/progress/my_billing.h"
#include "game/screens/debt.h"

namespace game {
struct ItemData;
class SubForm;
struct TreasureResult;

// Goods that a screen shows and that no town stores yet. They are a debt of the screen until it
// asks the player for the town.
class UnplacedGoods {
  public:
    explicit UnplacedGoods(SubForm& show) : show_(show) {}
    bool Take(ItemData& item, int num);                   // false: no choice is needed
    void Open(const std::vector<TreasureResult>& chest);  // gives things that need no town at once
    bool empty() const { return goods_.empty(); }
    void AskWhere();
    void PassTo(UnplacedGoods& next);  // the player chooses later, for both screens at once

  private:
    void Store();

    SubForm& show_;
    std::vector<Goods> goods_;
    Debt owed_{show_, {}, [this] { return MyBilling::AsGifts(goods_); }};
};

}  // namespace game
