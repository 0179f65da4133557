#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Makes the camera: an entity whose position is the top left corner of what is seen.
class CameraSystem final : public BaseSystem, public IInitSystem, public IUpdateSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

    void SetCameraPosition(float x, float y);  // the game form leads the camera

  private:
    void Saved(auto& io);

    List<int> getScaleRange_tmp = List<int>(2);  // kept in saves, unused
};

}  // namespace game
