/*
 * Switches systems on and off, with a hook only on a real change, and thins out updates by an
 * interval.
 */
#include "game/ecs/system.h"

#include <algorithm>
#include <climits>

#include "game/ecs/world.h"

namespace game {

void BaseSystem::SetEnabled(bool enabled) {
    if (enabled == enabled_) return;
    enabled_ = enabled;
    enabled ? OnEnabled() : OnDisabled();
}

bool BaseIntervalSystem::NeedsUpdate(int) {
    // Counts while disabled, too. From 0, an interval of 3 updates on calls 3, 6 and 9.
    frame_ = (frame_ + 1) % INT_MAX;
    return enabled() && frame_ % std::max(interval(), 1) == 0;
}

void BasePauseSystem::OnEnabled() { world_.systemManager().PauseSystems(true); }
void BasePauseSystem::OnDisabled() { world_.systemManager().PauseSystems(false); }

}  // namespace game
