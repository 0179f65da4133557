#pragma once
#include "game/ecs/system.h"

namespace game {

// The bar that tells about what was touched.
class InfoSystem final : public BaseSystem,
                         public IInitSystem,
                         public IUpdateSystem,
                         public IDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
};

}  // namespace game
