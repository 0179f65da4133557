#pragma once
#include "game/game.h"

// The plain steps behind the ways of route.h.
namespace game {
class Entity;

// One update towards a place or a height; true on arrival. The animation keeps its pace.
bool MoveBase(Entity& e, float x, float z, float rapid);  // near 0: the character's own speed
bool MoveVerticalBase(Entity& e, float y, float rapid);
bool IsSpeedAffectedByChip(const Entity& e);  // not up in the air
void MoveRoute(Entity& e, int xi, int yi);    // is added to what somebody has to do

}  // namespace game
