#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Residents who move to another realm.
class RelocationSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    const Entities& relocators() const { return relocators_; }

    void Saved(auto& io) { io.Drafts(relocators_); }

  private:
    Entities relocators_;  // drafts that live here until they have found a place
};

}  // namespace game
