#pragma once
#include <vector>

#include "base/coordinate.h"

namespace game {

class DebugForm;
class Entity;
class World;
struct Keys;

std::vector<morvo::Location> WildCells(World& world);   // near the current town
Entity& CallMonster(World& world, morvo::Location at);  // a monster that lives there
void SendRaid(World& world, int raiders);               // attacks the current town

void CallMonster(DebugForm& menu, const Keys& keys);
void BeginRaid(DebugForm& menu, const Keys& keys);  // at any hour
void HealAll(DebugForm& menu, const Keys& keys);    // also people on the ground
void OpenCave(DebugForm& menu, const Keys& keys);
void OpenTolliversCave(DebugForm& menu, const Keys& keys);

}  // namespace game
