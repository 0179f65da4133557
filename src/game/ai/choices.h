#pragma once
#include <string_view>

#include "base/coordinate.h"
#include "game/ecs/entity.h"

namespace game {
class BaseData;
struct EquipData;
struct MapChipData;

// Where people go with what they have in mind. Null: nowhere.
namespace Ai {

// ---- In their free time, by lot (furniture.cpp)
Entity* SearchAvailableFurnitureRandomly(const Entity& e);        // at home
Entity* SearchAvailableOutdoorFacilityRandomly(const Entity& e);  // in town

// ---- To work
// Huts of one kind that can be reached from a gate of the town; one that two gates reach comes
// twice (scout.cpp).
Entities SearchFacilitiesCanReachFromBarrierEntrance(const Entity& e, const MapChipData& kind);
Entity* SearchTreasureAnalysisFacilityAtHomeOf(const Entity& e);  // treasure.cpp
// The first thing that lies about there and may be taken (gather.cpp).
Entity* SearchGatherable(World& world, int xi, int yi, int reach);
bool IsCraftableDataType(int dataType);  // one of DataTypes (craft.cpp)
// Whether somebody can make such a piece at home, in that workshop (craft.cpp).
bool CanCraft(const BaseData& record, int dataType, const Entity& e, const Entity& studio,
              bool allowsUnfound);
// A craftsman who cannot go on strolls, or goes back to exploring.
void SuspendCraft(Entity& e, std::string_view reason);
void SuspendSupplyMaterial(Entity& e, std::string_view reason);  // … and works no more today

// ---- To a shop (shopping.cpp)
int EquipDataToEquipExpType(const EquipData& equip);  // HouseData::EQUIP_EXP_TYPE_…
Entity* SearchRandomlyShopsWhereCanGetEquipExp(const Entity& e);
// Runs to his own register, where nobody else serves then. False: he has none.
bool AddCommnadsToMoveToRegi(Entity& e);

// ---- To a stable, whose mount is kept for him (journey.cpp)
bool ReserveToRentVehicleAndSetAISubject(Entity& e);

}  // namespace Ai
}  // namespace game
