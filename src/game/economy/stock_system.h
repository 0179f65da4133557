#pragma once
#include "game/ecs/system.h"

namespace game {

// Numbers on goods that lie in stock.
class StockSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
};

}  // namespace game
