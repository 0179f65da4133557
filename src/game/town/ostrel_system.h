#pragma once
#include "game/ecs/system.h"

namespace game {

// The realm as a whole: its people, its ruler and its peace.
class OstrelSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
};

}  // namespace game
