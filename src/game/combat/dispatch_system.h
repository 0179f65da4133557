#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Explorers sent to one cell.
struct Dispatch {
    int xi = 0, yi = 0;
    Entities explorers;

    void Saved(auto& io) { io(xi, yi, explorers); }
};

// Explorers on their way into unknown areas.
class DispatchSystem final : public BaseSystem,
                             public IInitSystem,
                             public IUpdateSystem,
                             public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    List<Dispatch> dispatchs_;
};

}  // namespace game
