#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Fields, and who works them: one person at a time.
class FarmingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int) override { frame_ = (frame_ + 1) % INT32_MAX; }

    Entities SearchAvailableFarms(const Entity* town) const;
    static bool IsAvailableFarm(const Entity& field);
    static void AttachWorker(Entity& field, Entity& worker);  // who begins at once

    void Saved(auto& io) { io(frame_); }

  private:
    int frame_ = 0;
};

}  // namespace game
