// What stands above the facilities to be touched.
#include "game/economy/facility_system.h"
#include "game/ecs/world.h"

namespace game {

bool FacilitySystem::NeedsDrawDynamic() { return enabled(); }
void FacilitySystem::DrawDynamic(Graphics&) {}
void FacilitySystem::OnButtonTouch(const TouchEvent&, Entity*) {}
void FacilitySystem::OnCameraTouchClick(const Vector2D<int>&) {}

}  // namespace game
