#pragma once
#include "game/game.h"

namespace game {

class DebugForm;
class World;
struct Keys;

// Prepares the current town for monsters: a hut, eggs in a box, food for them, silver coins, and a
// few monsters on the farm.
void KeepMonsters(World& world);
void KeepMonstersHere(DebugForm& menu, const Keys& keys);
void RipenEggs(DebugForm& menu, const Keys& keys);  // eggs in hatching rooms can hatch

}  // namespace game
