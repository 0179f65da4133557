#pragma once
#include "game/game.h"

// Numbers of the rules that belong to no record.
namespace game::Define {

// Start of a game
inline constexpr int INITIAL_COIN = 300;
inline constexpr int INITIAL_GACHA_JOB_TICKET = 0;
inline constexpr int INITIAL_GACHA_EQUIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_CHIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_ITEM_TICKET = 0;

// Upgrades, skips and exchange
inline constexpr int MIN_STAMINA_COLLECTABLE_RATE = 5;
inline constexpr int MAX_FREE_UPGRADE_TIME_SECONDS = 60;
inline constexpr int UPGRADE_COST_PER_MINUTE = 10;
inline constexpr int MIN_TIME_SHORTENING_SECOND = 20;
inline constexpr int COPPER_COIN_RATE_SILVER = 25;
inline constexpr int SILVER_COIN_RATE_GOLD = 25;
inline constexpr int PORT_BELONG_TOWN_SETTING_DIA_COST = 20;
inline constexpr int HIGHSPEED_MODE_RECOVERY_COST_PER_MINUTE = 1;
inline constexpr int HIGHSPEED_MODE_REDZONE_RATE = 1;
inline constexpr int HIGHSPEED_MODE_SECONDS_PER_ONE_PERCENT = 20;

// Job shop
inline constexpr int JOB_SHOP_F_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_E_RANK_PRICE = 200;
inline constexpr int JOB_SHOP_D_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_C_RANK_PRICE = 500;
inline constexpr int JOB_SHOP_B_RANK_PRICE = 1000;
inline constexpr int JOB_SHOP_A_RANK_PRICE = 2000;
inline constexpr int JOB_SHOP_S_RANK_PRICE = 99999;
inline constexpr int JOB_SHOP_RESTOCK_NUM = 3;

// Equipment
inline constexpr int EQUIP_EXP_CORRECT = 60;
inline constexpr int EQUIP_EXP_AFFINITY_BONUS = 150;

inline constexpr int GRASS_SUBSTITUTE_RATES[] = {1, 3};
inline constexpr int WOOD_SUBSTITUTE_RATES[] = {1, 3};
inline constexpr int FOOD_SUBSTITUTE_RATES[] = {1, 3};
inline constexpr int IRON_SUBSTITUTE_RATES[] = {1, 5};
inline constexpr int MAGIC_STONE_SUBSTITUTE_RATES[] = {1, 10};
inline constexpr int STAMINA_SUBSTITUTE_RATES[] = {1, 2};
inline constexpr int GOLD_COIN_SUBSTITUTE_RATES[] = {1, 100};
inline constexpr int SILVER_COIN_SUBSTITUTE_RATES[] = {1, 4};
inline constexpr int COPPER_COIN_SUBSTITUTE_RATES[] = {100, 1};
inline constexpr int RESEARCH_SKIP_COST_RATE[] = {1, 2};
inline constexpr int TOWN_RANK_UP_SKIP_COST_RATE[] = {1, 5};
inline constexpr int STAMINA_RECOVER_COST_RATE[] = {2, 1};
inline constexpr int REBIRTH_SKIP_COST_RATE[] = {1, 2};
inline constexpr int SURVEY_SKIP_COST_RATE[] = {1, 1};
inline constexpr int EQUIP_EXPS_GET_IN_SHOPPING[] = {3, 7, 12, 20, 30, 40, 100};
inline constexpr int JOB_SHOP_RANK_PRICE[] = {0, 0, 150, 300, 600, 1000, 99999};
inline constexpr const char* SURVEY_SUCCESS_COMMENTS[] = {"はりきって調査した所…",
                                                          "ルンルン気分で調査した結果",
                                                          "調子がいい状態で調査した結果",
                                                          "ノリノリで調査した所…",
                                                          "朝の占いは凶でしたが…なんと",
                                                          "元気よく調査した所…",
                                                          "たまに逆立ちして調査した所",
                                                          "諦めて帰ろうとした所…なんと",
                                                          "奇跡につぐ奇跡が起き…",
                                                          "なんと出かけてすぐに",
                                                          "なんということでしょう…",
                                                          "こんな奇跡は初めて…",
                                                          "やりました！",
                                                          "勢いよく出かけた結果…",
                                                          "気合を入れて調査した結果",
                                                          ""};
inline constexpr const char* SURVEY_FAILURE_COMMENTS[] = {"はりきってたが靴ひもがほどけ…",
                                                          "途中で突き指をした結果…",
                                                          "ノリにのりまくって調査した所…",
                                                          "大成功だ!と豪語して出た所…",
                                                          "途中崖から落ちてしまった結果…",
                                                          "気づいたらまだベッドにいた所…",
                                                          "寝不足のまま挑戦した結果…",
                                                          "諦めて帰ろうとした結果…",
                                                          "靴を左右間違えていたので",
                                                          "よくみたら違う場所にいた結果",
                                                          "朝ご飯を抜いて出かけた結果",
                                                          "なんと！",
                                                          "けっこう頑張ってみたところ…",
                                                          "本人はまだ認めたくないが…",
                                                          "困ったことに…",
                                                          "おやつの時間になったため…",
                                                          ""};

}  // namespace game::Define
