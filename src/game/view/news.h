#pragma once
#include "game/game.h"

// How many things there are that the player has and has not looked at yet.
namespace game {

int CountNews(int subMenuId);  // behind a row of the small menu (button_ids.h)
int CountNewBuildings();       // in the build palette
bool HasNewSubjects();         // to research

}  // namespace game
