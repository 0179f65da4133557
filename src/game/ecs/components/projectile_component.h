#pragma once
#include "base/coordinate.h"
#include "game/common/save_fields.h"

namespace game {
class Entity;

// The flight of an arrow, a spell or a thrown thing.
struct ProjectileComponent {
    Vector3 start, end;
    int speed = 1;
    int maxHeight = 0;
    int frame = 0, maxFrame = 0;
    Entity* parent = nullptr;  // the sender

    void Saved(auto& io) {
        io(start, end, Short(speed), Short(maxHeight), Short(frame), Short(maxFrame), parent);
    }
};

}  // namespace game
