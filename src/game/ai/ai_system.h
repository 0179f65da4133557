#pragma once
#include "game/ecs/system.h"

namespace game {
class Entity;

// What residents, visitors and monsters decide and do.
class AISystem final : public BaseSystem,
                       public IInitSystem,
                       public IUpdateSystem,
                       public IDynamicDrawSystem,
                       public IPausable {
  public:
    using BaseSystem::BaseSystem;

    // Leaves the state that the character is in and enters another.
    static void ChangeState(Entity& entity, int state, int phase);
    static bool CanMoveInAir(const Entity& entity);  // rides something that flies

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    int frame_ = 0;
};

}  // namespace game
