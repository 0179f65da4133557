#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Entity;

// Ships and the visitors they bring.
class VisitorSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    // Back to the ship, or away at once where it has lost its bed.
    static void ReturnAdventurerToCountry(Entity& /*e*/, bool /*lostInn*/) {}
    Entities SearchStayingAdventurers(const Entity* /*town*/) const { return {}; }
    void SetGate(int xi, int yi) { gateXi_ = xi, gateYi_ = yi; }

    void Saved(auto& io) {
        io(gateXi_, gateYi_);
        bool present = true;
        io(present);
        io.NoneYet("ships");  // at the ports: their number, then the records
    }

  private:
    int gateXi_ = 0, gateYi_ = 0;  // the way out for visitors whose port is gone
};

}  // namespace game
