#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Which cells belong to the realm.
class TerritorySystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    bool IsTerritory(int xi, int yi) const;
    bool IsOutOfTerritory(int xi, int yi) const { return !IsTerritory(xi, yi); }
    void SetTerritory(int xi, int yi, bool territorial);
    int CalcKey(int xi, int yi) const;

    void Saved(auto& io) {
        io.Count(states_);
        for (int8_t& state : states_) io(state);
    }

  private:
    List<int8_t> states_;  // index: cell; 1: belongs to the realm
};

}  // namespace game
