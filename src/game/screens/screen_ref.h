#pragma once
#include <array>
#include <functional>
#include <memory>
#include <vector>

#include "game/game.h"

// What the factories of screens take and return. A factory only makes the screen: the caller pushes
// it, and keeps it to read the answer later. The factories of a room stand in its open.h.
namespace morvo {
class Graphics;
}
namespace game {
class Entity;
class SubForm;

using SubFormRef = std::shared_ptr<SubForm>;
using DialogResultMethod = std::function<void(int result)>;  // the button, −1 after "back"
using DrawContent = std::function<void(morvo::Graphics&, int x, int y)>;
using EntityList = std::shared_ptr<std::vector<Entity*>>;  // edited in place by both screens
using FeedList = std::shared_ptr<std::vector<std::array<int, 2>>>;  // {item, count} as chosen

}  // namespace game
