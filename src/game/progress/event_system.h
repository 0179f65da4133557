#pragma once
#include <vector>

#include "game/ecs/system.h"

namespace game {

// Finds the scripted events whose conditions are met. The town screen runs them.
class EventSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;

    void CheckEvents();  // finds those that are due now
    static bool CheckEvent(int id);
    const std::vector<int>& executableEventIds() const { return executableEventIds_; }

  private:
    std::vector<int> checkingEventIds_;
    std::vector<int> executableEventIds_;
    int loopCounter_ = 0;
};

}  // namespace game
