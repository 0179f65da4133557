/*
 * Decides whether a valuable is for sale, what it costs and what bonus a piece gives, and changes
 * its stock. AddStock and SubStock both go through SetStock, which tells ValuableSystem about the
 * change.
 */
#include "game/data/valuable_data.h"

#include <algorithm>

#include "base/random.h"
#include "game/economy/valuable_system.h"

namespace game {

bool ValuableData::EnableSale() const {
    // An item sold only once is blocked by a past purchase, and also by a piece in stock however
    // it was obtained.
    return isShopItem() && (!Check(FLAG_SELL_ONLY_ONCE) || (!purcahsed() && !isInStock()));
}

int ValuableData::GetCoinPrice() const { return AppData::DiscountCoinCost(coinPrice); }

int ValuableData::GetBonusValue() const {
    // With equal or reversed limits the minimum is returned without a random draw.
    return bonusMinValue < bonusMaxValue ? Random::Rand(bonusMinValue, bonusMaxValue)
                                         : bonusMinValue;
}

void ValuableData::SetStock(int stock) {
    // The two calls must enclose the assignment, so that the first still sees the old stock and
    // the second the new one.
    ValuableSystem::OnBeforeChangeValuableStock(bonusType);
    stock_ = stock;
    ValuableSystem::OnAfterChangedValuableStock(bonusType);
}

// Pieces above the limit are lost: 998 plus 5 gives 999.
void ValuableData::AddStock(int num) { SetStock(std::min(stock_ + num, MAX_STOCK)); }
void ValuableData::SubStock(int num) { SetStock(std::max(stock_ - num, 0)); }

}  // namespace game
