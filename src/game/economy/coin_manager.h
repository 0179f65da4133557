#pragma once
#include "game/economy/my_coin.h"

namespace game {

using CoinManager = MyCoin;  // stores the diamonds

}  // namespace game
