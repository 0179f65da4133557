#pragma once

namespace game {

class DebugForm;
struct Keys;

void CallMonster(DebugForm& menu, const Keys& keys);  // one of those that live there
void BeginRaid(DebugForm& menu, const Keys& keys);    // six of them march on the town, at any hour
void HealAll(DebugForm& menu, const Keys& keys);      // whoever is down gets up, too
void OpenCave(DebugForm& menu, const Keys& keys);
void OpenTolliversCave(DebugForm& menu, const Keys& keys);

}  // namespace game
