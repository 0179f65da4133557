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
        // Rentals: their number, then stable and record.
        int32_t rentals = 0;
        io(rentals);
    }

  private:
    std::map<int, Entities> rentalFacilityTable_;  // the stables of each town
};

}  // namespace game
