#pragma once
#include "game/common/save_fields.h"

namespace game {
class Entity;

// Opens the door of an entrance while somebody stands here.
struct TriggerComponent {
    Entity* dependencyEntity = nullptr;  // the entrance
    int stayingEntitiesNum = 0;

    void Saved(auto& io) { io(dependencyEntity, Byte(stayingEntitiesNum)); }
};

}  // namespace game
