#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Experience and the levels it brings.
class ExpSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) { io(expEntities_); }

  private:
    std::map<int, Entities> expEntities_;  // who still has experience to take in, by parameter
};

}  // namespace game
