#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Makes the camera: an entity whose position is the top left corner of what is seen.
class CameraSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;  // the keys to both sides turn its angle

    void SetCameraPosition(float x, float y);  // the game form leads the camera

    void Saved(auto& io) {
        io.Count(getScaleRange_tmp);
        for (int& scale : getScaleRange_tmp) io(scale);
    }

  private:
    List<int> getScaleRange_tmp = List<int>(2);  // kept in saves, unused
};

}  // namespace game
