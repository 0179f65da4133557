#pragma once
#include <optional>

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

namespace game {

struct AnimationTransform {
    int y = 0, scale = 100;
};
// How a picture of the set is drawn now; none if it doesn't move.
std::optional<AnimationTransform> UpdateImageAnimation(const morvo::ResourceManager& set,
                                                       int imgId);

}  // namespace game
