#pragma once

namespace game {

class DebugForm;
class World;
struct Keys;

void SendRaid(World& world, int raiders);  // against the town that the player looks at

void CallMonster(DebugForm& menu, const Keys& keys);  // one of those that live there
void BeginRaid(DebugForm& menu, const Keys& keys);    // at any hour
void HealAll(DebugForm& menu, const Keys& keys);      // whoever is down gets up, too
void OpenCave(DebugForm& menu, const Keys& keys);
void OpenTolliversCave(DebugForm& menu, const Keys& keys);

}  // namespace game
