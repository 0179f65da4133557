#pragma once
#include <vector>

#include "base/coordinate.h"

namespace game {

class DebugForm;
class Entity;
class World;
struct Keys;

std::vector<morvo::Location> WildCells(World& world);   // near the town that the player looks at
Entity& CallMonster(World& world, morvo::Location at);  // one of those that live there
void SendRaid(World& world, int raiders);               // against that town

void CallMonster(DebugForm& menu, const Keys& keys);
void BeginRaid(DebugForm& menu, const Keys& keys);  // at any hour
void HealAll(DebugForm& menu, const Keys& keys);    // whoever is down gets up, too
void OpenCave(DebugForm& menu, const Keys& keys);
void OpenTolliversCave(DebugForm& menu, const Keys& keys);

}  // namespace game
