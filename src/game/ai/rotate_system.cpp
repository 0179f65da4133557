/*
 * Derives a direction from the speed of whatever has speed, direction and sprite, then puts it
 * into the sprite id. Walkers follow the longer axis of their way, fliers its angle. Init must run
 * before Update, which uses the subset noted there.
 */
#include "game/ai/rotate_system.h"

#include <cmath>
#include <numbers>

#include "base/coordinate.h"
#include "game/ai/ai_system.h"
#include "game/ecs/components/direction_component.h"
#include "game/ecs/components/seb_component.h"
#include "game/ecs/components/speed_component.h"
#include "game/ecs/world.h"
#include "game/view/animation_set.h"
#include "game/view/render_system.h"

namespace game {
namespace {

// On a diagonal way characters keep their direction.
int WayOf(const SpeedComponent& speed, int now, bool side) {
    float x = speed.vx, z = speed.vz;
    if (std::abs(z) > std::abs(x))
        return z < 0 ? (side ? Direction::DOWN : Direction::UP)
                     : (side ? Direction::RIGHT : Direction::DOWN);
    if (std::abs(x) > std::abs(z)) return x > 0 ? Direction::RIGHT : Direction::LEFT;
    return now;
}

int WayInTheAir(const SpeedComponent& speed) {
    // With vx 1 and vz 0 the angle is 0, and 675 % 360 / 90 gives 3, RIGHT. With vx 0 and vz −1 it
    // is 90, and 765 % 360 / 90 gives 0, UP.
    float degrees = std::atan2(-speed.vz, speed.vx) * 180 / std::numbers::pi_v<float>;
    constexpr int kQuarters[] = {Direction::UP, Direction::LEFT, Direction::DOWN, Direction::RIGHT};
    return kQuarters[int(degrees + 360 + 315) % 360 / 90];
}

}  // namespace

void RotateSystem::Init(World& world) {
    using namespace ComponentType;
    subset_ = &world.GetSubSet(Filter::And(Speed, Direction, Seb));
}

void RotateSystem::Update(int) {
    const auto* render = world_.findSystem<RenderSystem>();
    bool side = render && render->viewType == RenderSystem::Side;
    subset_->Each(
        [&](Entity& e, SpeedComponent& speed, DirectionComponent& direction, SebComponent& sprite) {
            int& dir = direction.dir;
            if (speed.vx != 0 || speed.vz != 0)
                dir = AISystem::CanMoveInAir(e) ? WayInTheAir(speed) : WayOf(speed, dir, side);
            // Sprites come in fours, one for each direction: id 14 with dir 1 becomes 12 + 1 = 13.
            // This runs for those who stand, too.
            int turned = dir + sprite.id / 4 * 4;
            if (std::exchange(sprite.id, turned) != turned && e.hasHuman())
                AnimationSet::ShowSide(e);
        });
}

}  // namespace game
