#pragma once
#include "game/economy/my_coin.h"

namespace game {

using CoinManager = MyCoin;  // what keeps the diamonds

}  // namespace game
