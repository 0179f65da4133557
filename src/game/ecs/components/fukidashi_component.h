/*
 * Holds what a speech balloon shows, how long it lasts and where it sits relative to its offsets
 * and parent.
 */
#pragma once
#include "game/common/save_fields.h"

namespace game {
class Entity;

// A speech balloon.
struct FukidashiComponent {
    enum : int { TYPE_HUMAN, TYPE_MAPCHIP };
    static constexpr int ID_NONE = 0;
    static constexpr int FUKIDASHI_BACK_WIDTH = 72, FUKIDASHI_BACK_HEIGHT = 21;
    // The rows follow the order of the type enum. The −36 is minus half of FUKIDASHI_BACK_WIDTH.
    static constexpr int DEFUALT_OFFSET[][3] = {{-36, 0, -30}, {-36, 0, -20}};  // index: type

    int dataId = ID_NONE;
    int type = TYPE_HUMAN;
    int frame = 0, frameMax = 0;  // −1: exists as long as its parent
    int offX = 0, offY = 0, offZ = 0;
    Entity* parent = nullptr;

    void Saved(auto& io) {
        io(Short(dataId), Byte(type), Short(frame), Short(frameMax), Short(offX), Short(offY),
           Short(offZ), parent);
    }
};

}  // namespace game
