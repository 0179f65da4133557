#pragma once
#include "game/game.h"

// Numbers of the rules that belong to no record.
namespace game::Define {

// Residents at work and at rest
inline constexpr int WILD_ANIMAL_STAY_TIME_SECONDS = 360;
inline constexpr int MAX_CRAFT_HOURS_IN_ONE_DAY = 4;
inline constexpr int TIRED_WALK_HP_RATE_THRESHOLD = 20;
inline constexpr int LOW_MP_RATE_THRESHOLD = 20;
inline constexpr int LOW_ENERGY_RATE_THRESHOLD = 10;
inline constexpr int MAX_TENT_ENERGY_RECOVERY_RATE = 75;
inline constexpr int MAX_STANDING_SLEEP_ENERGY_RECOVERY_RATE = 50;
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

inline constexpr int RESTORING_WASTELAND_NEEDED_DAMAGES[] = {25, 30, 40, 50};

// How much energy each piece of work costs
inline constexpr int kRunTires = 1;        // each straight part of a way
inline constexpr int kGatherTires = 5;     // each cell that is used up
inline constexpr int kClearMistTires = 5;  // each blow
inline constexpr int kBreakDownTires = 5;  // each blow

// No rule of this game reads these
inline constexpr int REQUIRED_MATERIALS_NUM_IN_ONE_DAY = 1;
inline constexpr int EVAL_PRODUCT_TIME_FRAMES = 60;
inline constexpr int REGI_BILLING_TIME_FRAMES = 40;

}  // namespace game::Define
