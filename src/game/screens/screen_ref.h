#pragma once
#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "game/game.h"

// Parameters and results of functions that create screens. Such a function only creates the screen.
// The caller pushes it, and can keep it to read its result later. Each folder of screens has an
// open.h with these functions.
namespace morvo {
class Graphics;
}
namespace game {
class Entity;
class SubForm;

using SubFormRef = std::shared_ptr<SubForm>;
using DialogResultMethod = std::function<void(int result)>;  // the button; −1 after "back"
using DrawContent = std::function<void(morvo::Graphics&, int x, int y)>;
using EntityList = std::shared_ptr<std::vector<Entity*>>;           // both screens edit this list
using FeedList = std::shared_ptr<std::vector<std::array<int, 2>>>;  // chosen as {item, count}

}  // namespace game
