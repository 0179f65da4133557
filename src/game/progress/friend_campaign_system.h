#pragma once
#include "game/ecs/system.h"

namespace game {

// Edit mode: friends fight together.
class FriendCampaignSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    static void AddDefeat(int /*monsterId*/, int /*count*/) {}
};

}  // namespace game
