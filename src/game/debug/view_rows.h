#pragma once
#include <vector>

#include "game/game.h"
#include "game/view/effect_factories.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for what the town shows over itself.
void ShowPopups(DebugForm& menu, const Keys& keys);
void ShowTutorialBar(DebugForm& menu, const Keys& keys);
void ShowMissionBar(DebugForm& menu, const Keys& keys);
void ShowTreasurePopup(DebugForm& menu, const Keys& keys);
void ShowSlideBar(DebugForm& menu, const Keys& keys);  // that the town is attacked
void OpenAllMenus(DebugForm& menu, const Keys& keys);
void ShowAllEffects(DebugForm& menu, const Keys& keys);
void FoundTown(DebugForm& menu, const Keys& keys);  // as near to the cursor as there is room

// One floating effect of each type, as the game makes them; a parent's level is 2.
std::vector<NewEffect> EveryEffect(Spot at, Entity* parent);

}  // namespace game
