#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Masters whose skills others inherit.
class InheritSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(masterHumans_);  // ids of drafts, which nobody can look up, but part of the layout
        io.Drafts(masterHumans_);
    }

  private:
    Entities masterHumans_;  // drafts that live here
};

}  // namespace game
