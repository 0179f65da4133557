#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Short movements: pop, swing, shake, fade.
class ModifyAnimatinSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    bool Advance(Entity& entity, ModifyAnimationComponent& movement);  // true: it has ended

    Subset* subset_ = nullptr;
    Entities ended_;
};

}  // namespace game
