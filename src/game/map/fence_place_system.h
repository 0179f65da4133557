#pragma once
#include "game/ecs/system.h"

namespace game {

// Puts up the fences around new chips that ask for them.
class FencePlaceSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
};

}  // namespace game
