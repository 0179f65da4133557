#pragma once
#include "base/coordinate.h"
#include "game/game.h"

// The world takes 20 steps a second, but is painted more often. A picture between two updates shows
// everybody on the way from the last place to the present one, in the order of the last step.
namespace game {
class World;
struct PositionComponent;

namespace Glide {

// Before an update: remembers where everybody is who can be seen.
void BeginStep(World& world);
// After it: whether anybody who can be seen has moved.
bool AnyoneMoved(const World& world);

// While a picture is painted, `part` of the step is over; else all are where the world has them.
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
