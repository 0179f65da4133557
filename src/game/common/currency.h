/*
 * Numbers the kinds of currency from 0 to 7 without gaps, so a new one in the middle would shift
 * the later values.
 */
#pragma once
#include <cstdint>

#include "game/game.h"

namespace game::AppData {

enum Currency {
    CURRENCY_POINT = 0,
    CURRENCY_MONEY,
    CURRENCY_COIN,
    CURRENCY_STAMINA,
    CURRENCY_TICKET,
    CURRENCY_GOLD_COIN,
    CURRENCY_SILVER_COIN,
    CURRENCY_COPPER_COIN,
};
inline constexpr int INITIAL_POINT = 10, INITIAL_COIN_NUM = 0;
inline constexpr int64_t INITIAL_MONEY = 1000;
inline constexpr const char* MEDAL_NAME = "ダ";

}  // namespace game::AppData
