#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Research that is under way, and who does it.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // In that laboratory. Nobody has begun any before there are researches.
    bool IsRunningResearch(const Entity&) const { return false; }

    void Saved(auto& io) {
        io.NoneYet("researches");  // their number, then a number and a record for each
    }
};

}  // namespace game
