#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Camps of monsters and their raids.
class EnemyBaseSystem final : public BaseSystem,
                              public IInitSystem,
                              public IUpdateSystem,
                              public IDrawSystem,
                              public IDynamicDrawSystem,
                              public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int frame_ = 0;
    bool attacked_ = false;  // tonight's raid has begun
    Entities enemyBases_;
    Entities attackEnemies_;  // monsters on their way to a town
};

}  // namespace game
