#pragma once
#include "game/ecs/system.h"
#include "game/map/cell_cache.h"

namespace game {
class Subset;

// Sets the height of everyone who walks, according to the ground and the things that lie on it.
class HeightSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

  private:
    struct Ground {
        float forPeople = 0, forOthers = 0;
        bool counts = true;  // false: walkers there keep their height
        bool operator==(const Ground&) const = default;
    };
    Ground GroundAt(morvo::Location at) const;

    CellCache<Ground> ground_;
    Subset* subset_ = nullptr;
};

}  // namespace game
