#include "game/economy/vehicle_rental_system.h"

namespace game {

void VehicleRentalSystem::Init(World&) {}

bool VehicleRentalSystem::NeedsUpdate(int) { return false; }

void VehicleRentalSystem::Update(int) {}

}  // namespace game
