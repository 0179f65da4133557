#pragma once
#include "game/game.h"

// Numbers of the rules that are in no data table.
namespace game::Define {

// Start of a game
inline constexpr int INITIAL_GRASS = 20;
inline constexpr int INITIAL_WOOD = 20;
inline constexpr int INITIAL_FOOD = 20;
inline constexpr int INITIAL_IRON = 10;
inline constexpr int INITIAL_MAGIC_STONE = 5;
inline constexpr int INITIAL_MAX_GRASS = 25;
inline constexpr int INITIAL_MAX_WOOD = 25;
inline constexpr int INITIAL_MAX_FOOD = 25;
inline constexpr int INITIAL_MAX_IRON = 25;
inline constexpr int INITIAL_MAX_MAGIC_STONE = 25;
inline constexpr int MAX_KING_NAME_LENGTH = 14;
inline constexpr const char* DEFAULT_KING_NAME[] = {"国王たろう", "国王はな子"};

// Job shop: the price in diamonds by rank, and how many are restocked
inline constexpr int JOB_SHOP_F_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_E_RANK_PRICE = 200;
inline constexpr int JOB_SHOP_D_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_C_RANK_PRICE = 500;
inline constexpr int JOB_SHOP_B_RANK_PRICE = 1000;
inline constexpr int JOB_SHOP_A_RANK_PRICE = 2000;
inline constexpr int JOB_SHOP_S_RANK_PRICE = 99999;
inline constexpr int JOB_SHOP_RESTOCK_NUM = 3;

// Monsters and eggs
inline constexpr int MAX_MONSTER_LEVEL = 1000;
inline constexpr int MONSTER_EXP_RATE = 30;
inline constexpr int MONSTER_SKILL_ADDITIONAL_ITEM_NUMS[] = {10, 15, 30, 50};
inline constexpr int EGG_PARAMETER_MAX = 5000;
inline constexpr int MAX_EGG_ITEM_CHARGE_NUM_FACTOR = 10;

// Coins, and things on the ground
inline constexpr int COPPER_COIN_RATE_SILVER = 25;
inline constexpr int SILVER_COIN_RATE_GOLD = 25;
inline constexpr int DROP_LIFE_TIME_SECOND = 600;

// Equipment: the levels at which it is locked, and what opens a lock
inline constexpr int EQUIP_LOCK_LEVEL[] = {5, 10, 20, 30, 40, 50, 60, 70, 80, 90, 99};
inline constexpr int EQUIP_LOCK_COND_VALUE[] = {1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 10};
inline constexpr int EQUIP_LOCK_COIN_OPEN[] = {100, 150, 200, 250, 300, 400,
                                               500, 600, 700, 800, 1000};
inline constexpr int EQUIP_LOCK_LEVEL_UNDER_RANK_C[] = {5, 10, 20, 30, 40, 50, 60, 70, 80, 90, 99};
inline constexpr int EQUIP_LOCK_COND_VALUE_UNDER_RANK_C[] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 2, 2};
inline constexpr int EQUIP_LOCK_COIN_OPEN_UNDER_RANK_C[] = {10,  30,  50,  75,  100, 125,
                                                            150, 200, 300, 400, 500};

// Towns, facilities and the map
inline constexpr int FACILITY_MAX_LEVEL = 100;
inline constexpr const char* BUILD_TAB_NAMES[] = {"環境", " 資源", " 設備", " 室内"};
inline constexpr int WATER_MAPCHIP_DATA_IDS[] = {1, 2, 3, 4};
inline constexpr int INFINITE_SURVEY_MAX_COUNT = 100;
inline constexpr int SURVEY_REGRETTABLY_FAILURE_THRESHOLD_OF_SUCCESS_RATE = 70;

// No rule of this game reads these
inline constexpr int JOB_SHOP_RANK_PRICE[] = {0, 0, 150, 300, 600, 1000, 99999};
enum : int {  // job ids
    JOB_KING,
    JOB_CITIZEN,
    JOB_FARMER,
    JOB_CARPENTER,
    JOB_CARRIER,
    JOB_MERCHANT,
    JOB_PROFESSOR,
    JOB_COOK,
    JOB_CRAFTSMAN,
    JOB_BLACKSMITH,
    JOB_DOCTOR,
    JOB_PRIEST,
    JOB_DAIRYMAN,
    JOB_GUARD,
    JOB_KNIGHT,
    JOB_MAGICIAN,
    JOB_HEAVY_KNIGHT,
    JOB_GUNNER,
    JOB_ARCHER,
    JOB_NINJA,
    JOB_SAMURAI,
    JOB_VIKING,
    JOB_PIRATE,
    JOB_HERO,
    JOB_WIZARD,
    JOB_OLD_PRIEST,
    JOB_SANTA_CLAUS,
    JOB_COMMANDO,
    JOB_DRAGOON,
    JOB_BERSERKER,
    JOB_ARTIST,
    JOB_ACROBAT,
    JOB_BEASTMASTER,
};

}  // namespace game::Define
