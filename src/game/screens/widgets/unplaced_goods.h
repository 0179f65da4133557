#pragma once
#include <vector>

#include "game/economy/trade.h"
#include "game/game.h"

namespace game {
struct ItemData;
class SubForm;
struct TreasureResult;

// What a show brings and no town has yet: the player sees it first, and then says where it goes.
// However the show ends, `Store` in its OnFinish gives what is left.
class UnplacedGoods {
  public:
    bool Take(ItemData& item, int num);                   // false: there is nothing to choose
    void Open(const std::vector<TreasureResult>& chest);  // what needs no town is given at once
    bool empty() const { return goods_.empty(); }
    int count(const BaseData* what = nullptr) const;  // null: of all
    void AskWhere(SubForm& show);
    void Store();

  private:
    std::vector<Goods> goods_;
};

}  // namespace game
