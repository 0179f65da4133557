#pragma once
#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// People who wait in line before a counter: they come up behind the last one, close up when
// somebody leaves, and the first is announced.
class QueueSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int frameCount) override;
    // Where the person at that place of the line stands, in world units; the last ones crowd.
    static morvo::Location GetOrderPosition(World& world, int xi, int yi, int dir, int index);
    int GetLastQueueIndex(morvo::Location counter) const;  // −1: nobody waits there

  private:
    bool IsSomebodyAhead(const Entity& e) const;
    void UpdateQueue(Entity& e);
};

}  // namespace game
