#pragma once
#include "game/game.h"

// Numbers of the rules that are in no data table.
namespace game::Define {

// Towns, facilities and the map
inline constexpr int DEFAULT_MAX_TOWN_RANK = 30;
inline constexpr int TOWN_AREA_EXPANSION_RANK_INTERVAL = 10;
inline constexpr int TOWN_AREA_EXPANSION_NUM = 2;
inline constexpr int CURRENT_CONSTRUCTION_MAX_BASE = 4;
inline constexpr int FACILITY_EFFECT_RANGE_RADIUS = 3;
inline constexpr int RELOCATION_SHOP_MAX_CAPACITY = 8;
inline constexpr int CAMERA_SCROLL_FRAME_ADD_LENGTH = 30;

// Nests that the player builds
inline constexpr int ENEMY_GENERATOR_GENERATION_NUM = 3;
inline constexpr int ENEMY_GENERATOR_LOCK_DAY_COUNT = 12;
inline constexpr int ENEMY_GENERATOR_DIA_COST_OF_DESTRUCT_WITH_STOCK = 50;

// Visitors, adventurers and friends
inline constexpr int VISITOR_APPEAR_INTERVAL_SECONDS[] = {16, 5};
inline constexpr int RATE_OF_WANDERER_APPEAR_FROM_SHIP = 12;
inline constexpr int ADVENTURER_STAYING_DAYS = 10;
inline constexpr int FRIEND_STAY_TIME = 900;
inline constexpr int FRIEND_THANK_BONUS_BORDER = 5;
inline constexpr int TRIAL_FRIEND_PERSONS[] = {5, 10};
inline constexpr int TRIAL_FRIEND_COST[] = {30, 50};

// Growth and inheritance
inline constexpr int POTENTIAL_UP_LEVEL_LIMIT = 30;
inline constexpr int DEFAULT_POTENTIAL_VALUE = 5;
inline constexpr int POTENTIAL_EXP_VALUE[] = {5, 10, 30, 50, 70, 90, 100};
inline constexpr int TOWN_RANK_INTERVAL_OF_KING_RANK_UP = 15;
inline constexpr int kHighestKingRank = 6;  // of the ruler's job
inline constexpr int MASTER_HUMAN_MAX_DEFAULT = 8;
inline constexpr int MASTER_HUMAN_INHERIT_COUNT = 3;
inline constexpr int INHERIT_LIMIT_COUNT = 1;
inline constexpr int INHERIT_EXP_BONUS_VALUE = 70;
inline constexpr int INHERIT_JOB_BONUS_VALUE = 30;
inline constexpr int INHERIT_COND_LEVEL = 5;

// Monsters and eggs
inline constexpr int MONSTER_RECOVER_COST_RATE = 150;
inline constexpr int MONSTER_GAIN_EXP_DIVIDE_VALUE = 2;
inline constexpr int MONSTER_FARM_MAX = 40;
inline constexpr int MONSTER_SHOP_LEVEL_UP_ITEM = 9;
inline constexpr int MONSTER_SHOP_RANK_UP_ITEM = 10;
inline constexpr int MONSTER_SHOP_LEVEL_UP_COST = 1;
inline constexpr int MONSTER_SHOP_RANK_UP_COST = 1;
inline constexpr int MONSTER_SHOP_MAX_LEVEL = 99;
inline constexpr int MONSTER_SHOP_MAX_RANK = 50;
// Index: BornPossibility. The chance in percent, and the progress at which the next step begins
inline constexpr int BORN_RATES[] = {5, 30, 60};
inline constexpr int BORN_POSSIBILITY_THRESHOLDS[] = {30, 85, 100};

// No rule of this game reads these
inline constexpr int ENEMY_GENERATOR_MAX_GENERATION_NUM_IN_ONE_DAY = 12;
inline constexpr int FRIEND_CONQUEST_COOL_DOWN_TIME_MINUTE = 60;
inline constexpr int MONSTER_MIX_COST_ITEM = 70;
inline constexpr int MONSTER_MIX_ITEM_COST = 1;
inline constexpr const char* BORN_POSSIBILITY_TEXT[] = {"低", " 中", " 高", " 無"};

}  // namespace game::Define
