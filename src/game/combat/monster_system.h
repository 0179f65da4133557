#pragma once
#include "game/ecs/system.h"

namespace game {

// Monsters in the wild and how many there may be.
class MonsterSystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);
};

}  // namespace game
