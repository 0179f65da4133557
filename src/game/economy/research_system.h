#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;
struct Research;

// Research that is under way, and who does it.
class ResearchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // In that laboratory. Nobody has begun any before there are researches.
    Research* SearchFacilityResearch(const Entity&) const { return nullptr; }
    bool IsRunningResearch(const Entity& lab) const { return SearchFacilityResearch(lab); }
    void CancelResearch(Research&) {}  // what has been found out is lost

    void Saved(auto& io) {
        io.NoneYet("researches");  // their number, then a number and a record for each
    }
};

}  // namespace game
