/*
 * Holds fixed numbers and texts of the game rules as compile-time constants: prices, costs, score
 * weights and the tables of the bonus buttons. They are inline, so the files that include this
 * header share one definition. The tables are plain arrays without bounds checks, so their length
 * must fit the index that the reader uses.
 */
#pragma once
#include "game/game.h"

// Numbers of the rules that are in no data table.
namespace game::Define {

// Gacha prices
inline constexpr int GACHA_JOB_ONE_TIME_COST = 400;
// Ten draws cost exactly ten times one draw, here and in the pairs below, for example 10 × 150 =
// 1500. Both numbers are written out, so a new price means changing two lines.
inline constexpr int GACHA_JOB_TEN_TIMES_COST = 4000;
inline constexpr int GACHA_CHIP_ONE_TIME_COST = 50;
inline constexpr int GACHA_CHIP_TEN_TIMES_COST = 500;
inline constexpr int GACHA_ITEM_ONE_TIME_COST = 10;
inline constexpr int GACHA_ITEM_TEN_TIMES_COST = 100;
inline constexpr int GACHA_EQUIP_ONE_TIME_COST = 150;
inline constexpr int GACHA_EQUIP_TEN_TIMES_COST = 1500;
inline constexpr int GACHA_FRIEND_ONE_TIME_COST = 1;
inline constexpr int GACHA_FRIEND_TEN_TIMES_COST = 10;
inline constexpr int GACHA_TICKET_COST = 1;

// High speed
inline constexpr int HIGHSPEED_MODE_RECOVERY_COST_PER_MINUTE = 1;
inline constexpr int HIGHSPEED_MODE_REDZONE_RATE = 1;
inline constexpr int HIGHSPEED_MODE_SECONDS_PER_ONE_PERCENT = 20;

// Arena
inline constexpr int PVP_BATTLE_CHANGE_COST = 80;
inline constexpr int PVP_BATTLE_START_COST_SELECT = 8;
inline constexpr int PVP_BATTLE_START_COST_RANDOM = 4;
inline constexpr int PVP_BATTLE_JOIN_MAX_DEFAULT = 2;
inline constexpr int PVP_BATTLE_DEFFENCE_WIN_POINT = 2;
inline constexpr int PVP_BATTLE_REVENGE_RATE = 200;
inline constexpr int PVP_GENERATE_INTERVAL_MINUTE = 10;

// Score weights of the high score
inline constexpr int HISCORE_PEACE_RATE = 50;
inline constexpr int HISCORE_MONSTER_DEFEAT_RATE = 1;
inline constexpr int HISCORE_MATERIAL_POINT_RATE = 3;
inline constexpr int HISCORE_RESIDENT_PARAM_RATE = 1;
inline constexpr int HISCORE_OSTREL_RANK_RATE = 30;
inline constexpr int HISCORE_RESIDENT_NUM_RATE = 10;
inline constexpr int HISCORE_EQUIP_FOUND_RATE = 10;
inline constexpr int HISCORE_ITEM_FOUND_RATE = 10;
inline constexpr int HISCORE_FURNITURE_FOUND_RATE = 10;

// Bonuses
inline constexpr int SLOT_ADD_LOGIN_COUNT = 3;
// By row of BonusButtonSystem::GetDefineNum, not by kind. Row 0 serves both EX_BONUS_MORVO and
// EX_BONUS_CHAT.
inline constexpr int EX_CONTENTS_RATE[] = {20, 10, 5, 5, 0};
// The same rows, in hours since the last press: row 2 keeps the photograph button away for 6 ×
// 3600 = 21600 seconds.
inline constexpr int EX_CONTENTS_LOCK_HOUR[] = {12, 1, 6, 1, 1};
// Indexed by the kind itself, unlike the two tables above, so it needs EX_BONUS_END entries. The
// chat text stands at index 7; the empty ones belong to kinds that are not offered.
inline constexpr const char* EX_CONTENTS_TEXT[] = {"ｸﾞﾚﾆｯｸ<br>ﾀﾞｲﾔGET",
                                                   "Tapjoy<br>ﾀﾞｲﾔGET",
                                                   "撮影で<br>ﾀﾞｲﾔGET",
                                                   "動画で<br>ﾀﾞｲﾔGET",
                                                   "",
                                                   "",
                                                   "",
                                                   "国王の<br>相談室",
                                                   ""};

// Collections
inline constexpr const char* COLLECTION_LIST_EXPLAIN_TEXTS[] = {
    "動物のエサを置いて見つけよう", "釣り堀を置いて見つけよう", "アトリエを置いて見つけよう",
    "虫スポットを置いて見つけよう"};

// No rule of this game reads these
inline constexpr int REVIEW_BONUS_START_RANK = 10;
inline constexpr const char* SHOP_CONTENT_NAME[] = {
    "ボーナス", "課金", "ダイヤ", "ポイント", "特別アイテム(全体用)", "特別アイテム(個別)"};

}  // namespace game::Define
