/*
 * Tells how well a group of jobs handles each type of equipment.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct JobGroupData : BaseData {
    // Ordered from worst to best, because JobData::GetAffinity compares with >=.
    enum Affinity : int {
        EQUIPMENT_AFFINITY_IMPOSSIBLE = -1,
        EQUIPMENT_AFFINITY_WEAK,
        EQUIPMENT_AFFINITY_NORMAL,
    };
    enum Flag : int {
        FLAG_CAN_EQUIP_ATTACK_MAGIC_SKILL = 1,
        FLAG_CAN_EQUIP_RECOVERY_MAGIC_SKILL = 2,
        FLAG_CAN_EQUIP_ATTACK_SKILL = 4,
        FLAG_CAN_SET_LOOKOUT = 8,
    };

    // Columns
    std::string name;
    Ints equipAffinity;
};

}  // namespace game
