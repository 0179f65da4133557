#pragma once
#include "game/ecs/system.h"

namespace game {

// What the warehouses hold.
class WarehouseSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
