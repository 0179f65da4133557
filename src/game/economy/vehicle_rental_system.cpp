#include "game/economy/vehicle_rental_system.h"

#include "game/ecs/save_stream.h"

namespace game {

void VehicleRentalSystem::Init(World&) {}

bool VehicleRentalSystem::NeedsUpdate(int) { return false; }

void VehicleRentalSystem::Update(int) {}

void VehicleRentalSystem::Saved(auto& io) {
    io(rentalFacilityTable_);
    // Rentals: their number, then stable and record.
    int32_t rentals = 0;
    io(rentals);
}
void VehicleRentalSystem::Serialize(SaveWriter& out) { Saved(out); }
void VehicleRentalSystem::Deserialize(SaveReader& in) { Saved(in); }

}  // namespace game
