#pragma once
#include <span>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace morvo {
class Graphics;
}  // namespace morvo

namespace game {
class Entity;

// How fighters move and strike in a battle.
class FighterSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static constexpr int COLUMN_NUM = 5;

    static bool IsMostFront(const Entity& fighter);
    bool ExistsOpponentIsInRange(const Entity& fighter,
                                 std::span<const morvo::Location> range) const;

    // Health, magic and the next blow, under whoever fights at that place of the screen.
    static void DrawGauges(morvo::Graphics& g, int x, int y, Entity& fighter);
};

}  // namespace game
