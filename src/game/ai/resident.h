#pragma once
#include "game/game.h"

namespace game {
class Entity;
class World;

// What goes on with a person besides the state it is in.
namespace Ai {

void TakeCareOf(Entity& resident);  // with every update, before the step of the state
Entity* LandOf(const Entity& e);    // the plot where it lives; null: nowhere
bool IsTired(const Entity& e);      // has no energy left; what he wears does not count
void RemoveTheLost(
    World& world);  // people without a place in the realm, and the sweat of those who are gone

}  // namespace Ai
}  // namespace game
