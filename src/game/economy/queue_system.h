#pragma once
#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// Queues in front of counters. People join at the end and move up when somebody leaves. An event is
// sent when somebody has arrived at the front.
class QueueSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int frameCount) override;
    // The place of the person at this position in the queue, in world units. The last ones stand
    // close together.
    static morvo::Location GetOrderPosition(World& world, int xi, int yi, int dir, int index);
    int GetLastQueueIndex(morvo::Location counter) const;  // −1: the queue is empty

  private:
    bool IsSomebodyAhead(const Entity& e) const;
    void UpdateQueue(Entity& e);
};

}  // namespace game
