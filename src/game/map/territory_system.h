#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Which cells belong to the realm.
class TerritorySystem final : public BaseSystem, public IInitSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

    bool IsTerritory(int xi, int yi) const;
    bool IsOutOfTerritory(int xi, int yi) const { return !IsTerritory(xi, yi); }
    void SetTerritory(int xi, int yi, bool territorial);
    int CalcKey(int xi, int yi) const;

  private:
    void Saved(auto& io);

    List<int8_t> states_;  // by cell: 1 where the realm is
};

}  // namespace game
