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
    static void DetachWorker(Entity& field, const Entity& worker);

    // Sends whoever has time to all free fields; beyond a few people only those who have learnt it.
    void SearchAndFarm();

    void Saved(auto& io) { io(frame_); }

  private:
    static constexpr int MAX_WORKERS = 3;

    Entities CreatePriorityResidents() const;  // whom to send, those who have learnt it first

    int frame_ = 0;
};

}  // namespace game
