#pragma once
#include "game/ecs/entity.h"

// Recovering. Beds, chairs and baths use these functions.
namespace game::Ai {

bool LiesWounded(const Entity& e);  // on the ground, and no helper has come yet
void OnHumanDown(Entity* human, Entity* attacker);
void OnProjectileImpact(Entity* thing);

bool CanChangeToRecoveryState(Entity& e);  // is hurt, and nothing else is more urgent
// The free places in town where this person can recover, and the best of them.
Entities SearchAvailableRecoveryHpFacilities(const Entity& e);
Entity* GetHighestPriorityFacility(const Entities& facilities);  // null: there is none
inline Entity* SearchAvailableRecoveryHpFacility(const Entity& e) {
    return GetHighestPriorityFacility(SearchAvailableRecoveryHpFacilities(e));
}
void LieOnBed(Entity& e, const Entity& bed);
void ShowRecovery(Entity& e, int paramId);  // a gauge
void HideRecovery(Entity& e);               // removes the gauge and what was noted for it
// The parameter that this facility restores best; −1: nothing is missing.
int DecideRecoveryParamId(Entity& user, const Entity& facility);
int CalcRecoveryValue(Entity& user, const Entity& facility, int paramId);  // restored in one step
void GiveBack(Entity& e, int paramId, int value);  // restores it at once and shows the number

}  // namespace game::Ai
