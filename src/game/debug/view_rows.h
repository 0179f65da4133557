#pragma once
#include <vector>

#include "game/game.h"
#include "game/view/effect_factories.h"

namespace game {

class DebugForm;
struct Keys;

// Tools of the developer menu for the bars, effects and marks over the town.
void ShowPopups(DebugForm& menu, const Keys& keys);
void ShowTutorialBar(DebugForm& menu, const Keys& keys);
void ShowMissionBar(DebugForm& menu, const Keys& keys);
void ShowTreasurePopup(DebugForm& menu, const Keys& keys);
void ShowSlideBar(DebugForm& menu, const Keys& keys);  // the message about an attack
void OpenAllMenus(DebugForm& menu, const Keys& keys);
void ShowAllEffects(DebugForm& menu, const Keys& keys);
void FoundTown(DebugForm& menu, const Keys& keys);  // as near to the cursor as possible

// One effect of each type, like in the game. The level of a parent is 2.
std::vector<NewEffect> EveryEffect(Spot at, Entity* parent);

}  // namespace game
