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
class DispatchSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    static bool CanDispatch(const Entity& resident);  // nobody needs him here
    void RecallExplorer(Entity& /*explorer*/, bool /*all*/) {}
    int dispatchsCount() const { return int(dispatchs_.size()); }
    const Dispatch& GetDispatch(int index) const { return dispatchs_[index]; }

    void Saved(auto& io) { io(dispatchs_); }

  private:
    List<Dispatch> dispatchs_;
};

}  // namespace game
