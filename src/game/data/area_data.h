/*
 * Describes one area as a row of its table, filled through the list in columns.cpp. It adds no
 * saved values, so only those of BaseData are kept.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct AreaData : BaseData {
    enum State : int { STATE_EXPLORED, STATE_OPENED, STATE_CLOSED, STATE_UNPLAYABLE };
    enum RewardType : int { REWARD_NONE, REWARD_TOWN, REWARD_JOB };

    // Columns
    int initState = 0, terrain = 0, group = 0, level = 0, bossLevel = 0, extraStamina = 0, boss = 0,
        followersNum = 0, rewardType = 0, jobId = 0, gender = 0, treasureId = 0, secretChipId = 0;
    Ints materialPoints;
    int townExpEnemy = 0, townExpCloud = 0, dungeonId = 0;
    std::string comment;
};

}  // namespace game
