#pragma once
#include <functional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {
struct NewHuman;
struct NewMonster;

// Creates people and monsters later in the same update, when no other system is running.
class LazyEntityCreationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void EnqueueHumanCreation(const NewHuman& human, int dir, int animSet);
    void EnqueueEnemyMonsterCreation(const NewMonster& monster, Index area);
    void EnqueueAllyMonsterCreation(const NewMonster& monster);

    void Update(int frameCount) override;

  private:
    std::vector<std::function<void()>> queue_;  // not saved: it is empty between updates
};

}  // namespace game
