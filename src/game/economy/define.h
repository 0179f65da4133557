/*
 * Holds fixed numbers and texts of the game rules, which other code reads by name. The rates are
 * pairs of an amount and the diamonds that stand for it, and the order inside a pair matters.
 * RateOf in costs.cpp picks among the substitute rates, and CalcCostSubstituteCoin does the
 * arithmetic. As inline constexpr arrays they can be defined in a header and still have one
 * address, which the constexpr table in costs.cpp needs.
 */
#pragma once
#include "game/game.h"

// Numbers of the rules that are in no data table.
namespace game::Define {

// Start of a game
inline constexpr int INITIAL_COIN = 300;

// Upgrades, skips and stamina
inline constexpr int MIN_STAMINA_COLLECTABLE_RATE = 5;
inline constexpr int MIN_TIME_SHORTENING_SECOND = 20;
inline constexpr int PORT_BELONG_TOWN_SETTING_DIA_COST = 20;
// {minutes, diamonds to skip them}
inline constexpr int RESEARCH_SKIP_COST_RATE[] = {1, 2};
// Taken as a plain ratio, 10 minutes come to 50 diamonds here, against 20 at the research rate.
inline constexpr int TOWN_RANK_UP_SKIP_COST_RATE[] = {1, 5};
inline constexpr int REBIRTH_SKIP_COST_RATE[] = {1, 2};
inline constexpr int SURVEY_SKIP_COST_RATE[] = {1, 1};
// Here one diamond stands for several units, unlike in the skip rates above: 10 points come to 5
// diamonds.
inline constexpr int STAMINA_RECOVER_COST_RATE[] = {2, 1};  // {points, diamonds}

// {missing units, diamonds that replace them}
inline constexpr int GRASS_SUBSTITUTE_RATES[] = {1, 3};
// CalcCostSubstituteCoin divides by the first number of a substitute pair, so it must never be 0.
inline constexpr int WOOD_SUBSTITUTE_RATES[] = {1, 3};
inline constexpr int FOOD_SUBSTITUTE_RATES[] = {1, 3};
inline constexpr int IRON_SUBSTITUTE_RATES[] = {1, 5};
inline constexpr int MAGIC_STONE_SUBSTITUTE_RATES[] = {1, 10};
// Used for both forms of an energy price: the stamina currency and the stamina point type.
inline constexpr int STAMINA_SUBSTITUTE_RATES[] = {1, 2};
// 3 missing gold coins become 100 * 3 = 300 diamonds before the discount.
inline constexpr int GOLD_COIN_SUBSTITUTE_RATES[] = {1, 100};
inline constexpr int SILVER_COIN_SUBSTITUTE_RATES[] = {1, 4};
// The only substitute pair with a first number above 1, so the division cuts off a remainder: 199
// missing coins cost 1 diamond and 200 cost 2, before the discount. Fewer than 100 still cost 1.
inline constexpr int COPPER_COIN_SUBSTITUTE_RATES[] = {100, 1};

// Equipment
inline constexpr int EQUIP_EXP_CORRECT = 60;
inline constexpr int EQUIP_EXP_AFFINITY_BONUS = 150;
inline constexpr int EQUIP_EXPS_GET_IN_SHOPPING[] = {3, 7, 12, 20, 30, 40, 100};

// Texts for the results of surveys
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
// This list has 17 entries and the one for successes has 16, so an index drawn for one may not fit
// the other. Take the range from the list that is read.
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

// No rule of this game reads these
inline constexpr int INITIAL_GACHA_JOB_TICKET = 0;
inline constexpr int INITIAL_GACHA_EQUIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_CHIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_ITEM_TICKET = 0;
inline constexpr int MAX_FREE_UPGRADE_TIME_SECONDS = 60;
inline constexpr int UPGRADE_COST_PER_MINUTE = 10;

}  // namespace game::Define
