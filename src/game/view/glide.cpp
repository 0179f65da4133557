/*
 * Shows people between their last and their current place. BeginStep() starts a new step and
 * stores the places, the update then moves people, and AnyoneMoved() tells whether pictures in
 * between are needed. PlaceOf() mixes both places by the part that the current Painting has set.
 * The step number and this part are shared by the whole program.
 */
#include "game/view/glide.h"

#include <cmath>

#include "game/ecs/components/position_component.h"
#include "game/ecs/world.h"

namespace game {
namespace {

constexpr float kCell = 24;  // longer steps are jumps and are shown at once

int step = 0;
float paintedPart = 1;

bool Walked(const PositionComponent& p) {
    float x = std::abs(p.x - p.fromX), y = std::abs(p.y - p.fromY), z = std::abs(p.z - p.fromZ);
    // The step number rules out places stored in an earlier step, for example those of people who
    // were not visible at its start.
    return p.leftAt == step && x + y + z > 0 && x <= kCell && y <= kCell && z <= kCell;
}

}  // namespace

void Glide::BeginStep(World& world) {
    step++;
    for (Entity* entity : world.visibleEntities())
        if (PositionComponent* p = IsAlive(entity) ? entity->findPosition() : nullptr)
            p->fromX = p->x, p->fromY = p->y, p->fromZ = p->z, p->leftAt = step;
}

bool Glide::AnyoneMoved(const World& world) {
    for (const Entity* entity : world.visibleEntities())
        if (const PositionComponent* p = IsAlive(entity) ? entity->findPosition() : nullptr;
            p && Walked(*p))
            return true;
    return false;
}

// The old part is kept and restored at the end, so these objects can be nested.
Glide::Painting::Painting(float part) : outer_(std::exchange(paintedPart, part)) {}
Glide::Painting::~Painting() { paintedPart = outer_; }

Vector3 Glide::PlaceOf(const PositionComponent& p) {
    if (paintedPart >= 1 || !Walked(p)) return {p.x, p.y, p.z};
    auto between = [](float from, float to) { return from + (to - from) * paintedPart; };
    return {between(p.fromX, p.x), between(p.fromY, p.y), between(p.fromZ, p.z)};
}

}  // namespace game
