#pragma once
#include <vector>

#include "game/economy/trade.h"
#include "game/game.h"
#include "game/screens/debt.h"

namespace game {
struct ItemData;
class SubForm;
struct TreasureResult;

// What a show brings and no town has yet: the player sees it first, and then says where it goes.
// The show owes it until then.
class UnplacedGoods {
  public:
    explicit UnplacedGoods(SubForm& show) : show_(show) {}
    bool Take(ItemData& item, int num);                   // false: there is nothing to choose
    void Open(const std::vector<TreasureResult>& chest);  // what needs no town is given at once
    bool empty() const { return goods_.empty(); }
    int count(const BaseData* what = nullptr) const;  // null: of all
    void AskWhere();

  private:
    void Store();

    SubForm& show_;
    std::vector<Goods> goods_;
    Debt owed_{show_};
};

}  // namespace game
