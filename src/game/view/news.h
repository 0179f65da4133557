#pragma once
#include "game/game.h"

// Numbers of new things that the player has but has not looked at yet.
namespace game {

int CountNews(int subMenuId);  // for a row of the small menu (button_ids.h)
int CountNewBuildings();       // in the build palette
bool HasNewSubjects();         // to research

}  // namespace game
