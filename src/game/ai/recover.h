#pragma once
#include "game/game.h"

// Getting well again, in words that beds, chairs and baths share.
namespace game {
class Entity;

namespace Ai {

bool LiesWounded(const Entity& e);  // on the ground, and nobody has come for him yet
void OnHumanDown(Entity* human, Entity* attacker);
void OnProjectileImpact(Entity* thing);

Entity* FindRecoveryFacility(const Entity& e);  // a free one of its town, the best; null: none
void LieOnBed(Entity& e, const Entity& bed);
void ShowRecovery(Entity& e, int paramId);  // a gauge
void HideRecovery(Entity& e);               // and forgets what it was about
// What the facility can do most for; −1: nothing that is missing.
int DecideRecoveryParamId(Entity& user, const Entity& facility);
int CalcRecoveryValue(Entity& user, const Entity& facility, int paramId);  // at a time

}  // namespace Ai
}  // namespace game
