#pragma once
#include "base/coordinate.h"
#include "game/game.h"

// Smooth movement. The world has 20 updates per second but is painted more often. Pictures between
// two updates show people between their last and their current place. The drawing order stays that
// of the last update.
namespace game {
class World;
struct PositionComponent;

namespace Glide {

// Call it before an update. It stores the places of all visible people.
void BeginStep(World& world);
// Call it after an update. Returns whether any visible person has moved.
bool AnyoneMoved(const World& world);

// While this object exists, people are drawn at this part of the way (0 to 1). Without it they are
// drawn at their real place.
class Painting {
  public:
    explicit Painting(float part);
    ~Painting();
    Painting(const Painting&) = delete;

  private:
    float outer_;
};
morvo::Vector3 PlaceOf(const PositionComponent& position);

}  // namespace Glide
}  // namespace game
