#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Towns: their territory, rank, buildings and wounded.
class TownSystem final : public BaseSystem,
                         public IInitSystem,
                         public IUpdateSystem,
                         public IDynamicDrawSystem {
  public:
    using BaseSystem::BaseSystem;

    bool IsTownTerritory(int xi, int yi) const;  // of any town

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int createdTownsNum_ = 0;
    Entity* currentTown_ = nullptr;
    std::map<int, Entities> woundeds_;   // by id of the town
    std::map<int, Entities> buildings_;  // by id of the town
};

}  // namespace game
