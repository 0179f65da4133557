#pragma once
#include "game/game.h"

namespace morvo {
class ResourceManager;
}

// Pictures of a set that pop out or swing count from when their set was added, or from when the
// screen opened. Loading a set adds it.
namespace game::AppData {

void AddImageAnimation(int resId);
void RemoveImageAnimation(int resId);                  // they stand still
void ReloadImageAnimation();                           // all move again
int GetImageFrame(const morvo::ResourceManager& set);  // −1 while they stand still

}  // namespace game::AppData
