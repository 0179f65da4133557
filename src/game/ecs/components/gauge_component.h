#pragma once
#include "game/common/save_fields.h"

namespace game {
class Entity;

// A gauge above a person or a thing.
struct GaugeComponent {
    enum : int {
        TYPE_SATISFACTIOM,
        TYPE_TIME,
        TYPE_INVEST,
        TYPE_RECOVERY,
        TYPE_EXP,
        TYPE_STAMINA,
        TYPE_EQUIP_EXP,
    };
    enum Flag : int { FLAG_PARAMETER = 1, FLAG_LINKAGE = 2 };
    static constexpr int DISP_TIME_BUFF = 15;
    static constexpr int DEFUALT_OFFSET[][3] = {
        {-50, 0, -20}, {-50, 0, -50}, {-50, 0, -50}, {-75, 0, -50},
        {-60, 0, -35}, {-60, 0, -35}, {-60, 0, -35},
    };  // by type

    int gaugeType = TYPE_SATISFACTIOM;
    int fromPt = 0, toPt = 0, maxPt = 0;
    int frame = 0, frameMax = 0;  // −1: exists as long as its parent
    int offX = 0, offY = 0, offZ = 0;
    int flag = 0;
    int option = 0;   // id of its parameter or equipment
    int option2 = 0;  // the gained amount
    Entity* parent = nullptr;

    bool Check(int bits) const { return flag & bits; }
    void Saved(auto& io) {
        io(Byte(gaugeType), fromPt, toPt, maxPt, Short(frame), Short(frameMax), Short(offX),
           Short(offY), Short(offZ), flag, option, option2, parent);
    }
};

}  // namespace game
