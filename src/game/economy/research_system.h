#pragma once
#include "game/ecs/system.h"

namespace game {

// Research that is under way, and who does it.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        // The researches begun: their number, then a number and a record for each.
        int32_t researches = 0;
        io(researches);
    }
};

}  // namespace game
