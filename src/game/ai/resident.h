#pragma once
#include "game/game.h"

namespace game {
class Entity;
class World;

// What happens to a person in every state.
namespace Ai {

void TakeCareOf(Entity& resident);  // with every update, before the step of the state
Entity* TownOf(const Entity& e);    // null: the person belongs to no town
Entity* LandOf(const Entity& e);    // the plot where the person lives; null: none
bool IsTired(const Entity& e);      // has no energy left; bonuses from equipment do not count
void RemoveTheLost(
    World& world);  // people without a place in the realm, and sweat drops of people who are gone

}  // namespace Ai
}  // namespace game
