#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Keeps the camera within the world and remembers where it looked.
class CameraSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    List<int> getScaleRange_tmp = List<int>(2);  // kept in saves, unused
};

}  // namespace game
