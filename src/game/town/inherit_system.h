#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Masters whose skills others inherit.
class InheritSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    Entities masterHumans_;  // drafts that live here
};

}  // namespace game
