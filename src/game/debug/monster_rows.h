#pragma once
#include "game/game.h"

namespace game {

class DebugForm;
class World;
struct Keys;

// What the player's own monsters need, in the current town: a hut, eggs in their box, food for
// them, silver, and a few monsters on the farm.
void KeepMonsters(World& world);
void KeepMonstersHere(DebugForm& menu, const Keys& keys);
void RipenEggs(DebugForm& menu, const Keys& keys);  // whatever lies in a room can hatch

}  // namespace game
