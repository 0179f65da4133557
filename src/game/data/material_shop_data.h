/*
 * Describes one offer in the material shop and counts its purchases, which are saved and start
 * again at 0 in a new game.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct MaterialShopData : BaseData {
    // Columns
    std::string name;
    int saleItemId = 0, saleAmount = 0, priceMin = 0, priceMax = 0, saleEnableCount = 0;
    Ints2 saleTerm;
    std::string explain;

    int RestBuyCount() const { return saleEnableCount - purchaseCount_; }
    // Testing for less than 1 also covers a count above the limit: 3 allowed and 4 bought leaves
    // -1. AddPurchaseCount does not check this itself.
    bool IsBuyLimit() const { return RestBuyCount() < 1; }
    int GetPrice(int coinType) const;  // ItemData::CoinType; rises with each purchase
    void AddPurchaseCount() { ++purchaseCount_; }

    void NewGame() override { purchaseCount_ = 0; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(purchaseCount_);
    }

  private:
    int purchaseCount_ = 0;
};

}  // namespace game
