#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Fields and the people who work on them. Each field has one worker at a time.
class FarmingSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int) override { frame_ = (frame_ + 1) % INT32_MAX; }

    Entities SearchAvailableFarms(const Entity* town) const;
    static bool IsAvailableFarm(const Entity& field);
    static void AttachWorker(Entity& field, Entity& worker);  // who starts at once
    static void DetachWorker(Entity& field, const Entity& worker);

    // Sends people who are free to all fields without a worker. After a certain number of workers
    // only people with the skill are sent.
    void SearchAndFarm();

    void Saved(auto& io) { io(frame_); }

  private:
    static constexpr int MAX_WORKERS = 3;

    Entities CreatePriorityResidents() const;  // free residents; those with the skill come first

    int frame_ = 0;
};

}  // namespace game
