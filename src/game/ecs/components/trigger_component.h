#pragma once
#include "game/common/save_fields.h"

namespace game {
class Entity;

// While somebody stands here, the door of an entrance is open.
struct TriggerComponent {
    Entity* dependencyEntity = nullptr;  // the entrance
    int stayingEntitiesNum = 0;

    void Saved(auto& io) { io(dependencyEntity, Byte(stayingEntitiesNum)); }
};

}  // namespace game
