/*
 * Holds a valuable: its sale terms, its bonus and the number of pieces owned. Stock and purchases
 * are counted separately, so using up the stock does not undo a purchase. During play the stock
 * changes through AddStock and SubStock, while loading and NewGame write it directly.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {

struct ValuableData : BaseData, IName, IStock {
    enum BonusCategory : int {
        VALUABLE_CATEGORY_LIMIT = 1,
        VALUABLE_COST_DOWN,
        VALUABLE_TIME_CUT_DOWN,
    };
    // Bonuses for the whole realm. They are the sum over all pieces.
    enum BonusType : int {
        // Numbering starts at 1, so the column default 0 is no bonus. The bonusType column holds
        // these numbers, so a new type belongs directly before VALUABLE_TYPE_END; inserting it
        // earlier would shift the meaning of existing rows.
        VALUABLE_TYPE_TOWN_RANK = 1,
        VALUABLE_TYPE_ITEM_MAX,
        VALUABLE_TYPE_POTENTIAL_UP,
        VALUABLE_TYPE_BOSS_CONQUEST_MEMBERS_NUM_MAX,
        VALUABLE_TYPE_DUNGEON_CONQUEST_MEMBERS_NUM_MAX,
        VALUABLE_TYPE_CONSTRUCTION_UP,
        VALUABLE_TYPE_ALL_RESIDENTS_MAX_HP_UP,
        VALUABLE_TYPE_ALL_RESIDENTS_MAX_MP_UP,
        VALUABLE_TYPE_ALL_RESIDENTS_MAX_ENERGY_UP,
        VALUABLE_TYPE_ALL_RESIDENTS_ATTACK_UP,
        VALUABLE_TYPE_ALL_RESIDENTS_DEFENSE_UP,
        VALUABLE_TYPE_ALL_FACILITIES_HP_UP,
        VALUABLE_TYPE_DISPATCH_COST_DOWN,
        VALUABLE_TYPE_BUILD_COST_DOWN,
        VALUABLE_TYPE_TIME_CUT_DOWN,
        VALUABLE_TYPE_DIA_COST_DOWN,
        VALUABLE_TYPE_END,
    };
    enum Flag : int { FLAG_SHOP_SALE = 1, FLAG_SELL_ONLY_ONCE = 2, FLAG_PRICE_RAISE = 4 };
    // Must match IStock::maxStock(), which also returns 999 and is not overridden here.
    static constexpr int MAX_STOCK = 999;

    // Columns
    int type = 0, sortId = 0, rank = 0, iconU = 0, iconV = 0;
    Ints2 saleTerm;
    int coinPrice = 0;
    Ints2 buyTerm;
    std::string explain;
    int bonusCategory = 0, bonusType = 0, bonusMinValue = 0, bonusMaxValue = 0;

    bool isInStock() const { return stock_ > 0; }
    bool purcahsed() const { return purchaseCount_ > 0; }
    bool isShopItem() const { return Check(FLAG_SHOP_SALE); }
    bool EnableSale() const;
    int GetCoinPrice() const;
    // Does not touch the stock; the buyer's piece has to be added with AddStock.
    void AddPurchaseCount() { ++purchaseCount_; }
    int GetBonusValue() const;  // of one piece; random if it has a range

    int stock() const override { return stock_; }
    void AddStock(int num) override;
    void SubStock(int num) override;

    // Bypasses SetStock, so ValuableSystem is not called.
    void NewGame() override { stock_ = 0; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        // The order is the save format, for reading as well as writing.
        io(stock_, purchaseCount_);
    }

  private:
    void SetStock(int stock);
    int stock_ = 0, purchaseCount_ = 0;
};

}  // namespace game
