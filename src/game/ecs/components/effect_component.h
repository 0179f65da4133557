#pragma once
#include "game/common/save_fields.h"

namespace game {
class Entity;

// An effect in the world, or on the screen in front of it.
struct EffectComponent {
    enum Type : int {
        TYPE_NORMAL,
        TYPE_DAMAGE_NUM,
        TYPE_TIME,
        TYPE_NUMBER,
        TYPE_LEVEL_UP,
        TYPE_JUMP_NUM,
        TYPE_WAREHOUSE_BALLOON,
        TYPE_COLLECT_STAMINA,
        TYPE_GET_POINT,
        TYPE_GET_EQUIP,
        TYPE_GET_FURNITURE,
        TYPE_HOWAN,
        TYPE_ATTACK_STR,
        TYPE_GET_ITEM,
        TYPE_GET_VALUABLE,
        TYPE_SKILL_BALLOON,
        TYPE_GET_SKILL,
        TYPE_TRAIL,
        TYPE_EQUIP_LEVEL_UP,
        TYPE_RECOVERY_NUM,
        TYPE_GET_JOB,
        TYPE_GET_COLLECTION,
        TYPE_AROUND_EFFECT,
    };
    int type = TYPE_NORMAL;
    int value1 = 0, value2 = 0;  // meaning depends on the type
    bool depth = false;          // in the world
    int frame = 0;               // below 0: waits to start
    int maxFrame = 0;
    Entity* parent = nullptr;  // the effect is removed with it
    int scale = 100;

    void Saved(auto& io) {
        io(Byte(type), value1, value2, depth, Short(frame), Short(maxFrame), parent, Short(scale));
    }
};

}  // namespace game
