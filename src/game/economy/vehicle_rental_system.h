#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Vehicles for hire.
class VehicleRentalSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(rentalFacilityTable_);
        io.NoneYet("rentals");  // their number, then stable and record
    }

  private:
    std::map<int, Entities> rentalFacilityTable_;  // the stables of each town
};

}  // namespace game
