#pragma once
#include <cstdint>

#include "game/common/currency.h"
#include "game/economy/costs.h"

// This game has no money: people pay with coins and materials (holdings.h).
namespace game::AppData {

inline int64_t GetMoney() { return 0; }
inline int64_t AddMoney(int) { return GetMoney(); }
inline int64_t SubMoney(int64_t) { return GetMoney(); }
inline bool CheckMoney(int64_t price) { return price <= GetMoney(); }  // true only for free things

// Prices are paid in diamonds instead. False: there are too few, and the player is told.
inline bool PayCoin(int diamonds) { return PayCost({diamonds, CURRENCY_COIN, 0}); }

}  // namespace game::AppData
