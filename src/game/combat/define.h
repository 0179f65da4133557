/*
 * Gathers fixed numbers and texts for fights, skills, dungeons and dispatch as inline constants,
 * so that all users share one definition. Several arrays run side by side and have to keep the
 * same length and order, because one level picks an entry from each.
 */
#pragma once
#include "game/game.h"

// Numbers of the rules that belong to no record.
namespace game::Define {

// Start of a game
inline constexpr int INIT_MAX_DUNGEON_CONQUEST_MEMBERS_NUM = 2;
inline constexpr int INIT_MAX_BOSS_BATTLE_MEMBERS_NUM = 2;

// Combat
inline constexpr int MAX_AGILITY = 99999;
inline constexpr int MAX_ATTACK_COUNT_PER_SECOND = 20;
inline constexpr int MIN_LIMIT_HIT_RATE = 5;
inline constexpr int MAX_LIMIT_HIT_RATE = 97;
inline constexpr int ATTRIBUTE_MATCH_ATTACK_RATE = 150;
inline constexpr int FACILITY_TO_MONSTER_DAMAGE_RATE = 15;
inline constexpr int FACILITY_TO_MONSTER_HIT_RATE = 80;
// Coins that DefeatBonusSystem pays for each kind of monster.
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
inline constexpr int BOSS_BATTLE_BONUS_CHANCE_RATE = 20;
inline constexpr int EXTRA_RAISING_RATE_WHEN_BOSS_BATTLE_NO_BONUS_CHANCE = 5;
inline constexpr int BOSS_BATTLE_BONUS_CHANCE_TREASURE_DROP_RATE = 50;
// Percent of the distance beyond the free cells around the town hall: 40 cells beyond them cost 40
// * 15 / 100 = 6 stamina before doubling and extras.
inline constexpr int DISPATCH_COST_RATE_OF_DISTANCE = 15;
inline constexpr int ENDLESS_DUNGEON_LV_MAX_DEPTH = 9999;
inline constexpr int ARENA_AREA_NUMBER = 20;

// The borders rise from 0; keep them sorted when changing one.
inline constexpr int BATTLE_SCORE_RANKING_BORDER[] = {0, 10, 25, 50, 65, 80, 95};
inline constexpr int MONSTER_TO_FACILITY_DAMAGES[] = {7, 12, 35, 50};
// Three prices, as many as BOSS_BATTLE_MAX_RETRY_TIMES; raising that limit calls for another entry
// here.
inline constexpr int BOSS_BATTLE_RETRY_COSTS[] = {50, 100, 200};
inline constexpr const char* BOSS_BATTLE_BONUS_CHANCE_NAMES[] = {"", "経験値2倍チャンス!",
                                                                 "宝箱大発生チャンス!"};
// This array and the next three have four entries each, from the easiest difficulty to the
// hardest.
inline constexpr const char* GUERRILLA_DUNGEON_DIFFICULTY[] = {"やさしい", "ふつう", "むずかしい",
                                                               "さいきょう"};
inline constexpr const char* GUERRILLA_DUNGEON_REAWRD[] = {"ふつう", "そこそこ", "良い", "豪華"};
inline constexpr int GUERRILLA_MORVO_ROOM_COST_PER[] = {300, 450, 500, 650};
inline constexpr int GUERRILLA_TOLLIVER_DUNGEON_COST_PER[] = {60, 65, 70, 80};
// Three entries that go with the level names below, from high to low; each rate is half of the one
// before it. The recovery and resurrection rates also have three, in falling order.
inline constexpr int SKILL_INVOCATION_RATES[] = {36, 18, 9};
inline constexpr const char* SKILL_INVOCATION_LEVEL_STRS[] = {"高め", "普通", "低め"};
inline constexpr int SKILL_RECOVERY_INVOCATION_RATES[] = {80, 50, 30};
inline constexpr int SKILL_RESURRECTION_INVOCATION_RATES[] = {100, 60, 30};
// A lower and an upper end. The three pairs join without a gap: 20 is followed by 21, and 35 by
// 36.
inline constexpr int CRITICAL_RATES_0_TO_99[] = {10, 20};
inline constexpr int CRITICAL_RATES_100_TO_999[] = {21, 35};
inline constexpr int CRITICAL_RATES_1000_TO_99999[] = {36, 75};

// No rule of this game reads these
inline constexpr int MIN_LIMIT_EVADE_RATE = 0;
inline constexpr int MAX_LIMIT_EVADE_RATE = 99;
inline constexpr int REVIVAL_ADD_VAULE = 3;
inline constexpr int BOSS_BATTLE_RETRY_COST = 100;

}  // namespace game::Define
