#pragma once
#include "base/coordinate.h"
#include "game/ecs/entity.h"

namespace game {
struct TerrainData;

// Taking up what lies about, in words that several trades use.
namespace Ai {

bool CanPickUpGatherable(const Entity& thing, morvo::Location from, int reach);
// What lies nearby is fetched, then phase 5 follows. False: there is nothing.
bool SearchAndGather(Entity& e);
void AttemptGathering(Entity& e);  // works the ground underfoot if it gives something; then phase 5
void CancelMaterialGatherReserve(Entity& e);
void OnDestructMapChips(const Entities& chips, bool byAttack);

// Every tool swings in 19 updates and hits in one of them.
constexpr bool Hits(int frame) { return frame % 19 == 11; }
void ShowHammerBlow(const Entity& at);
void ShowJumpingNumber(Entity& e, int amount);  // off the tool
void UpdateWastelandParam(Entity& chip, const TerrainData& stage);

}  // namespace Ai
}  // namespace game
