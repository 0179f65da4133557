#pragma once
#include <optional>

#include "game/game.h"

namespace morvo {
class ResourceManager;
}

// Some pictures of a set pop out or swing. Their animation starts when the set is loaded or when
// the screen opens.
namespace game::AppData {

void AddImageAnimation(int resId);
void RemoveImageAnimation(int resId);                  // stops the animations
void ReloadImageAnimation();                           // starts all animations again
int GetImageFrame(const morvo::ResourceManager& set);  // −1: the animations are stopped

}  // namespace game::AppData

namespace game {

struct AnimationTransform {
    int y = 0, scale = 100;
};
// The current movement of a picture; empty if it does not move.
std::optional<AnimationTransform> UpdateImageAnimation(const morvo::ResourceManager& set,
                                                       int imgId);

}  // namespace game
