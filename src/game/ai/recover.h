#pragma once
#include "game/ecs/entity.h"

// Getting well again, in words that beds, chairs and baths share.
namespace game::Ai {

bool LiesWounded(const Entity& e);  // on the ground, and nobody has come for him yet
void OnHumanDown(Entity* human, Entity* attacker);
void OnProjectileImpact(Entity* thing);

bool CanChangeToRecoveryState(Entity& e);  // it is hurt, and nothing else is more urgent
// Where it can get well: what is free in its town, and the best of that.
Entities SearchAvailableRecoveryHpFacilities(const Entity& e);
Entity* GetHighestPriorityFacility(const Entities& facilities);  // null: there is none
inline Entity* SearchAvailableRecoveryHpFacility(const Entity& e) {
    return GetHighestPriorityFacility(SearchAvailableRecoveryHpFacilities(e));
}
void LieOnBed(Entity& e, const Entity& bed);
void ShowRecovery(Entity& e, int paramId);  // a gauge
void HideRecovery(Entity& e);               // and forgets what it was about
// What the facility can do most for; −1: nothing that is missing.
int DecideRecoveryParamId(Entity& user, const Entity& facility);
int CalcRecoveryValue(Entity& user, const Entity& facility, int paramId);  // at a time
void GiveBack(Entity& e, int paramId, int value);  // at once, and shows how much

}  // namespace game::Ai
