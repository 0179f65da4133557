#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Vehicles for hire.
class VehicleRentalSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    std::map<int, Entities> rentalFacilityTable_;  // the stables of each town
};

}  // namespace game
