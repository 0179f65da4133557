#pragma once
#include <cstdint>

#include "game/common/currency.h"
#include "game/economy/costs.h"

// Money, which this realm does not have: it runs on coins and on what people gather (holdings.h).
namespace game::AppData {

inline int64_t GetMoney() { return 0; }
inline int64_t AddMoney(int) { return GetMoney(); }
inline int64_t SubMoney(int64_t) { return GetMoney(); }
inline bool CheckMoney(int64_t price) { return price <= GetMoney(); }  // only what costs nothing

// Diamonds take its place. False: somebody says that there are too few.
inline bool PayCoin(int diamonds) { return PayCost({diamonds, CURRENCY_COIN, 0}); }

}  // namespace game::AppData
