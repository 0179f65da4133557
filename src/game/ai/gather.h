#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"

namespace game {
struct TerrainData;

// Steps for gathering that several trades use.
namespace Ai {

bool CanPickUpGatherable(const Entity& thing, morvo::Location from, int reach);
// For travellers. After both the state goes on with JourneyPhase::kNextCell.
bool SearchAndGather(Entity& e);   // fetches what lies nearby; false: there is nothing
void AttemptGathering(Entity& e);  // works the ground of this cell if it gives something
void CancelMaterialGatherReserve(Entity& e);
// Nobody can fetch what lies under a palisade. Returns the nearest cell without one.
morvo::Location OutOfPalisade(World& world, morvo::Location cell);
int CountLoose(Entity& town, int material);  // lies there, or is being carried to a store
void OnDestructMapChips(const Entities& chips, bool byAttack);
void OnPlaceMapChips(const Entities& chips);

void ShowHammerBlow(const Entity& worker);      // where the hammer falls
void ShowJumpingNumber(Entity& e, int amount);  // rises from the tool
void UpdateWastelandParam(Entity& chip, const TerrainData& stage);
bool StrikesWasteland(const Entity& e);  // is making waste land green now (scout.cpp)

}  // namespace Ai
}  // namespace game
