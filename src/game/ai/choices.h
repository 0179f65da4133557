#pragma once
#include <string_view>

#include "game/ecs/entity.h"

namespace game {
class BaseData;
struct EquipData;
struct MapChipData;

// Which place or thing people choose for what they want to do. Null: there is none.
namespace Ai {

// ---- In their free time, chosen at random (furniture.cpp)
Entity* SearchAvailableFurnitureRandomly(const Entity& e);        // at home
Entity* SearchAvailableOutdoorFacilityRandomly(const Entity& e);  // in town

// ---- To work
// Huts of one kind that can be reached from a gate of the town. A hut that can be reached from two
// gates is listed twice (scout.cpp).
Entities SearchFacilitiesCanReachFromBarrierEntrance(const Entity& e, const MapChipData& kind);
bool WaitsForGate(const Entity& facility);  // it is such a hut, and no gate is near enough
Entity* SearchTreasureAnalysisFacilityAtHomeOf(const Entity& e);  // treasure.cpp
// The first thing on the ground near this cell that may be taken (gather.cpp).
Entity* SearchGatherable(World& world, int xi, int yi, int reach);
bool IsCraftableDataType(int dataType);  // one of DataTypes (craft.cpp)
// Whether somebody can make this piece at home in that workshop (craft.cpp).
bool CanCraft(const BaseData& record, int dataType, const Entity& e, const Entity& studio,
              bool allowsUnfound);
// Stops the work of a craftsman, who then goes for a walk or back to exploring.
void SuspendCraft(Entity& e, std::string_view reason);
void SuspendSupplyMaterial(Entity& e, std::string_view reason);  // … and does no more work today

bool HasFreeBuilder(const Entity& town);  // who repairs its buildings (trades.cpp)

// ---- To a shop (shopping.cpp)
int EquipDataToEquipExpType(const EquipData& equip);  // HouseData::EQUIP_EXP_TYPE_…
Entity* SearchRandomlyShopsWhereCanGetEquipExp(const Entity& e);
// Sends the owner of a shop to its register, where nobody else serves then. False: there is none.
bool AddCommnadsToMoveToRegi(Entity& e);

// ---- To a stable, which keeps a mount for the traveller (journey.cpp)
bool ReserveToRentVehicleAndSetAISubject(Entity& e);

}  // namespace Ai
}  // namespace game
