#pragma once
#include "game/ecs/system.h"

namespace game {

// Missions, their progress and their button.
class MissionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    enum Point : int {
        TYPE_MONSTAER_DEFEAT = 0,
        TYPE_FRIEND_CONQUEST = 1,
        TYPE_MATERIAL = 4,
        TYPE_ITEM = 5
    };
    // Something was done that an errand may ask for.
    static void CheckAndAddPoint(int /*type*/, int64_t /*amount*/, int /*targetId*/) {}
};

}  // namespace game
