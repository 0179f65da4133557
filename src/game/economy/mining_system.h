#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// Mines: an empty one rests for a while, by the real clock, then its miners go back in.
class MiningSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // how long it will rest

  private:
    void Refill(Entity& mine);
    void CheckMiners(Entity& mine);

    int loopCounter_ = 0;
};

}  // namespace game
