#pragma once
#include "game/game.h"

// What a treasure of the realm does for people (valuable_system.cpp).
namespace game {
class Subset;

// All who live in the realm, but for the characters of other players.
Subset& GetTargetResidents();
void ApplyResidentsParamValueUp(int paramId, int diff);
void ApplyResidentsParamMaxValueUp(int paramId, int diff);

}  // namespace game
