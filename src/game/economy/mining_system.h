#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Mines. An empty mine rests for a while, in real time, then its miners go back in.
class MiningSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;  // the remaining time of the rest

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void Refill(Entity& mine);
    void CheckMiners(Entity& mine);

    Entities mines_;
    int loopCounter_ = 0;
};

}  // namespace game
