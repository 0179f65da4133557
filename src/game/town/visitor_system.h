#pragma once
#include "game/ecs/system.h"

namespace game {

// Ships and the visitors they bring.
class VisitorSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Saved(auto& io) {
        io(gateXi_, gateYi_);
        // The ships at the ports: a mark that the list is there, their number, then the records.
        bool present = true;
        int32_t ships = 0;
        io(present, ships);
    }

  private:
    int gateXi_ = 0, gateYi_ = 0;  // the way out for visitors whose port is gone
};

}  // namespace game
