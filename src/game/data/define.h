#pragma once
#include "game/game.h"

// The rules' numbers that belong to no record.
namespace game::Define {

// Start of a game
inline constexpr int INITIAL_COIN = 300;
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
inline constexpr int INITIAL_GACHA_JOB_TICKET = 0;
inline constexpr int INITIAL_GACHA_EQUIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_CHIP_TICKET = 0;
inline constexpr int INITIAL_GACHA_ITEM_TICKET = 0;
inline constexpr int MAX_KING_NAME_LENGTH = 14;
inline constexpr int INIT_MAX_DUNGEON_CONQUEST_MEMBERS_NUM = 2;
inline constexpr int INIT_MAX_BOSS_BATTLE_MEMBERS_NUM = 2;
inline constexpr int DEFAULT_MAX_TOWN_RANK = 30;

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

// Gacha prices
inline constexpr int GACHA_JOB_ONE_TIME_COST = 400;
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

// Job ids
enum : int {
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

// Job shop
inline constexpr int JOB_SHOP_F_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_E_RANK_PRICE = 200;
inline constexpr int JOB_SHOP_D_RANK_PRICE = 100;
inline constexpr int JOB_SHOP_C_RANK_PRICE = 500;
inline constexpr int JOB_SHOP_B_RANK_PRICE = 1000;
inline constexpr int JOB_SHOP_A_RANK_PRICE = 2000;
inline constexpr int JOB_SHOP_S_RANK_PRICE = 99999;
inline constexpr int JOB_SHOP_RESTOCK_NUM = 3;

// Residents at work and at rest
inline constexpr int WILD_ANIMAL_STAY_TIME_SECONDS = 360;
inline constexpr int MAX_CRAFT_HOURS_IN_ONE_DAY = 4;
inline constexpr int REQUIRED_MATERIALS_NUM_IN_ONE_DAY = 1;
inline constexpr int TIRED_WALK_HP_RATE_THRESHOLD = 20;
inline constexpr int LOW_MP_RATE_THRESHOLD = 20;
inline constexpr int LOW_ENERGY_RATE_THRESHOLD = 10;
inline constexpr int MAX_TENT_ENERGY_RECOVERY_RATE = 75;
inline constexpr int MAX_STANDING_SLEEP_ENERGY_RECOVERY_RATE = 50;
inline constexpr int EVAL_PRODUCT_TIME_FRAMES = 60;
inline constexpr int REGI_BILLING_TIME_FRAMES = 40;
inline constexpr int CLERK_STAND_BEHIND_REGI_TIME_SECONDS = 5;
inline constexpr int MAX_EXPLORATION_TIME_SECONDS = 500;
inline constexpr int HORSE_SPEED_RATE = 250;
inline constexpr int DASH_SPEED_RATE = 200;
inline constexpr int RESIDENT_SPEED_UP_RATE = 200;
inline constexpr int TELEPORT_MIN_DISTANCE = 35;
inline constexpr int MAX_DISTANCE_TO_GO_TO_GATHERING = 90;
inline constexpr int WOUNDED_TIME_OUT_SECONDS = 120;
inline constexpr int WOUNDED_COMEBACK_TIME_SECONDS = 25;
inline constexpr int UNFOUND_CRAFT_TIME_RATE = 200;
inline constexpr int CRAFT_TIME_RATE_WHEN_NO_CRAFT_SKILL = 200;
inline constexpr int CRAFT_SUCCESS_RATE = 45;
inline constexpr int GATHERING_EXP_RATE = 15;
inline constexpr int CLOUD_DISPEL_EXP_RATE = 10;
inline constexpr int RESTORING_WASTELAND_DAMAGE_RATE_WHEN_EQUIPPED_FARM_SKILL = 200;
inline constexpr int RELOCATION_SHOP_MAX_CAPACITY = 8;

// Visitors, adventurers and friends
inline constexpr int ADVENTURER_STAYING_DAYS = 10;
inline constexpr int RATE_OF_WANDERER_APPEAR_FROM_SHIP = 12;
inline constexpr int FRIEND_STAY_TIME = 900;
inline constexpr int FRIEND_THANK_BONUS_BORDER = 5;
inline constexpr int FRIEND_CONQUEST_COOL_DOWN_TIME_MINUTE = 60;

// Growth and inheritance
inline constexpr int POTENTIAL_UP_LEVEL_LIMIT = 30;
inline constexpr int DEFAULT_POTENTIAL_VALUE = 5;
inline constexpr int MASTER_HUMAN_MAX_DEFAULT = 8;
inline constexpr int MASTER_HUMAN_INHERIT_COUNT = 3;
inline constexpr int INHERIT_LIMIT_COUNT = 1;
inline constexpr int INHERIT_EXP_BONUS_VALUE = 70;
inline constexpr int INHERIT_JOB_BONUS_VALUE = 30;
inline constexpr int INHERIT_COND_LEVEL = 5;
inline constexpr int TOWN_RANK_INTERVAL_OF_KING_RANK_UP = 15;

// Combat
inline constexpr int MAX_AGILITY = 99999;
inline constexpr int MAX_ATTACK_COUNT_PER_SECOND = 20;
inline constexpr int MIN_LIMIT_HIT_RATE = 5;
inline constexpr int MAX_LIMIT_HIT_RATE = 97;
inline constexpr int MIN_LIMIT_EVADE_RATE = 0;
inline constexpr int MAX_LIMIT_EVADE_RATE = 99;
inline constexpr int ATTRIBUTE_MATCH_ATTACK_RATE = 150;
inline constexpr int FACILITY_TO_MONSTER_DAMAGE_RATE = 15;
inline constexpr int FACILITY_TO_MONSTER_HIT_RATE = 80;
inline constexpr int REVIVAL_ADD_VAULE = 3;
inline constexpr int DROP_LIFE_TIME_SECOND = 600;
inline constexpr int FIRST_DEFEAT_BONUS = 2;
inline constexpr int MAX_ATTACK_DISTANCE_TO_TOWN = 125;
inline constexpr int ENEMY_APPEAR_RATE_WHEN_GATHERING = 15;
inline constexpr int ENEMY_APPEAR_RATE_WHEN_DISPEL_CLOUD = 30;
inline constexpr int AURA_ENEMY_APPEAR_DEFEAT_COUNT_INTERVAL = 30;

// Skills
inline constexpr int SKILL_CONTINUITY_ATTACK_INTERVAL = 5;
inline constexpr int MAX_SKILL_SLOT = 9;
inline constexpr int MAX_INVOKING_SKILL_USE_COUNT = 10;
inline constexpr int SKILL_AUTO_RECOVERY_INTERVAL_SECONDS = 5;

// Boss battles, dungeons, dispatch and arena
inline constexpr int BOSS_BATTLE_MAX_RETRY_TIMES = 3;
inline constexpr int BOSS_BATTLE_RETRY_COST = 100;
inline constexpr int BOSS_BATTLE_BONUS_CHANCE_RATE = 20;
inline constexpr int EXTRA_RAISING_RATE_WHEN_BOSS_BATTLE_NO_BONUS_CHANCE = 5;
inline constexpr int BOSS_BATTLE_BONUS_CHANCE_TREASURE_DROP_RATE = 50;
inline constexpr int DISPATCH_COST_RATE_OF_DISTANCE = 15;
inline constexpr int ENDLESS_DUNGEON_LV_MAX_DEPTH = 9999;
inline constexpr int ARENA_AREA_NUMBER = 20;
inline constexpr int PVP_BATTLE_CHANGE_COST = 80;
inline constexpr int PVP_BATTLE_START_COST_SELECT = 8;
inline constexpr int PVP_BATTLE_START_COST_RANDOM = 4;
inline constexpr int PVP_BATTLE_JOIN_MAX_DEFAULT = 2;
inline constexpr int PVP_BATTLE_DEFFENCE_WIN_POINT = 2;
inline constexpr int PVP_BATTLE_REVENGE_RATE = 200;
inline constexpr int PVP_GENERATE_INTERVAL_MINUTE = 10;

// Equipment
inline constexpr int EQUIP_EXP_CORRECT = 60;
inline constexpr int EQUIP_EXP_AFFINITY_BONUS = 150;

// Monsters and eggs
inline constexpr int MAX_MONSTER_LEVEL = 1000;
inline constexpr int MONSTER_RECOVER_COST_RATE = 150;
inline constexpr int MONSTER_FARM_MAX = 40;
inline constexpr int MONSTER_GAIN_EXP_DIVIDE_VALUE = 2;
inline constexpr int MONSTER_EXP_RATE = 30;
inline constexpr int MONSTER_SHOP_LEVEL_UP_ITEM = 9;
inline constexpr int MONSTER_SHOP_RANK_UP_ITEM = 10;
inline constexpr int MONSTER_SHOP_LEVEL_UP_COST = 1;
inline constexpr int MONSTER_SHOP_RANK_UP_COST = 1;
inline constexpr int MONSTER_SHOP_MAX_LEVEL = 99;
inline constexpr int MONSTER_SHOP_MAX_RANK = 50;
inline constexpr int MONSTER_MIX_COST_ITEM = 70;
inline constexpr int MONSTER_MIX_ITEM_COST = 1;
inline constexpr int MAX_EGG_ITEM_CHARGE_NUM_FACTOR = 10;
inline constexpr int EGG_PARAMETER_MAX = 5000;

// Towns, facilities and the map
inline constexpr int CURRENT_CONSTRUCTION_MAX_BASE = 4;
inline constexpr int TOWN_AREA_EXPANSION_RANK_INTERVAL = 10;
inline constexpr int TOWN_AREA_EXPANSION_NUM = 2;
inline constexpr int FACILITY_MAX_LEVEL = 100;
inline constexpr int FACILITY_EFFECT_RANGE_RADIUS = 3;
inline constexpr int CAMERA_SCROLL_FRAME_ADD_LENGTH = 30;
inline constexpr int ENEMY_GENERATOR_GENERATION_NUM = 3;
inline constexpr int ENEMY_GENERATOR_MAX_GENERATION_NUM_IN_ONE_DAY = 12;
inline constexpr int ENEMY_GENERATOR_LOCK_DAY_COUNT = 12;
inline constexpr int ENEMY_GENERATOR_DIA_COST_OF_DESTRUCT_WITH_STOCK = 50;
inline constexpr int INFINITE_SURVEY_MAX_COUNT = 100;
inline constexpr int SURVEY_REGRETTABLY_FAILURE_THRESHOLD_OF_SUCCESS_RATE = 70;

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
inline constexpr int REVIEW_BONUS_START_RANK = 10;

// Small tables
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
inline constexpr const char* DEFAULT_KING_NAME[] = {"国王たろう", "女王はな子"};
inline constexpr const char* BUILD_TAB_NAMES[] = {"環境", " 資源", " 設備", " 室内"};
inline constexpr int BATTLE_SCORE_RANKING_BORDER[] = {0, 10, 25, 50, 65, 80, 95};
inline constexpr int MONSTER_TO_FACILITY_DAMAGES[] = {7, 12, 35, 50};
inline constexpr int EQUIP_LOCK_LEVEL[] = {5, 10, 20, 30, 40, 50, 60, 70, 80, 90, 99};
inline constexpr int EQUIP_LOCK_COND_VALUE[] = {1, 1, 2, 2, 3, 3, 4, 4, 5, 5, 10};
inline constexpr int EQUIP_LOCK_COIN_OPEN[] = {100, 150, 200, 250, 300, 400,
                                               500, 600, 700, 800, 1000};
inline constexpr int EQUIP_LOCK_LEVEL_UNDER_RANK_C[] = {5, 10, 20, 30, 40, 50, 60, 70, 80, 90, 99};
inline constexpr int EQUIP_LOCK_COND_VALUE_UNDER_RANK_C[] = {1, 1, 1, 1, 1, 1, 1, 1, 1, 2, 2};
inline constexpr int EQUIP_LOCK_COIN_OPEN_UNDER_RANK_C[] = {10,  30,  50,  75,  100, 125,
                                                            150, 200, 300, 400, 500};
inline constexpr int EQUIP_EXPS_GET_IN_SHOPPING[] = {3, 7, 12, 20, 30, 40, 100};
inline constexpr int BOSS_BATTLE_RETRY_COSTS[] = {50, 100, 200};
inline constexpr const char* BOSS_BATTLE_BONUS_CHANCE_NAMES[] = {"", "経験値2倍チャンス!",
                                                                 "宝箱大発生チャンス!"};
inline constexpr int JOB_SHOP_RANK_PRICE[] = {0, 0, 150, 300, 600, 1000, 99999};
inline constexpr int TRIAL_FRIEND_PERSONS[] = {5, 10};
inline constexpr int TRIAL_FRIEND_COST[] = {30, 50};
inline constexpr int POTENTIAL_EXP_VALUE[] = {5, 10, 30, 50, 70, 90, 100};
inline constexpr int VISITOR_APPEAR_INTERVAL_SECONDS[] = {16, 5};
inline constexpr int BORN_RATES[] = {5, 30, 60};
inline constexpr int BORN_POSSIBILITY_THRESHOLDS[] = {30, 85, 100};
inline constexpr const char* BORN_POSSIBILITY_TEXT[] = {"低", " 中", " 高", " 無"};
inline constexpr const char* GUERRILLA_DUNGEON_DIFFICULTY[] = {"やさしい", "ふつう", "むずかしい",
                                                               "さいきょう"};
inline constexpr const char* GUERRILLA_DUNGEON_REAWRD[] = {"ふつう", "そこそこ", "良い", "豪華"};
inline constexpr int GUERRILLA_MORVO_ROOM_COST_PER[] = {300, 450, 500, 650};
inline constexpr int GUERRILLA_TOLLIVER_DUNGEON_COST_PER[] = {60, 65, 70, 80};
inline constexpr const char* SHOP_CONTENT_NAME[] = {
    "ボーナス", "課金", "ダイヤ", "ポイント", "特別アイテム(全体用)", "特別アイテム(個別)"};
inline constexpr int SKILL_INVOCATION_RATES[] = {36, 18, 9};
inline constexpr const char* SKILL_INVOCATION_LEVEL_STRS[] = {"高め", "普通", "低め"};
inline constexpr int SKILL_RECOVERY_INVOCATION_RATES[] = {80, 50, 30};
inline constexpr int SKILL_RESURRECTION_INVOCATION_RATES[] = {100, 60, 30};
inline constexpr int CRITICAL_RATES_0_TO_99[] = {10, 20};
inline constexpr int CRITICAL_RATES_100_TO_999[] = {21, 35};
inline constexpr int CRITICAL_RATES_1000_TO_99999[] = {36, 75};
inline constexpr int RESTORING_WASTELAND_NEEDED_DAMAGES[] = {25, 30, 40, 50};
inline constexpr int WATER_MAPCHIP_DATA_IDS[] = {1, 2, 3, 4};
inline constexpr int MONSTER_SKILL_ADDITIONAL_ITEM_NUMS[] = {10, 15, 30, 50};
inline constexpr int EX_CONTENTS_RATE[] = {20, 10, 5, 5, 0};
inline constexpr int EX_CONTENTS_LOCK_HOUR[] = {12, 1, 6, 1, 1};
inline constexpr const char* EX_CONTENTS_TEXT[] = {"ｸﾞﾚﾆｯｸ<br>ﾀﾞｲﾔGET",
                                                   "Tapjoy<br>ﾀﾞｲﾔGET",
                                                   "撮影で<br>ﾀﾞｲﾔGET",
                                                   "動画で<br>ﾀﾞｲﾔGET",
                                                   "",
                                                   "",
                                                   "",
                                                   "国王の<br>相談室",
                                                   ""};
inline constexpr const char* COLLECTION_LIST_EXPLAIN_TEXTS[] = {
    "動物のエサを置いて見つけよう", "釣り堀を置いて見つけよう", "アトリエを置いて見つけよう",
    "虫スポットを置いて見つけよう"};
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
