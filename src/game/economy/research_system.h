#pragma once
#include "game/ecs/system.h"

namespace game {

// Research that is under way, and who does it.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io.NoneYet("researches");  // their number, then a number and a record for each
    }
};

}  // namespace game
