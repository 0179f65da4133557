#pragma once
#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

// Creates the camera. It is an entity; its position is the upper left corner of the view.
class CameraSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;  // the keys to the left and right change its angle

    void SetCameraPosition(float x, float y);  // called by the game form

    void Saved(auto& io) {
        io.Count(getScaleRange_tmp);
        for (int& scale : getScaleRange_tmp) io(scale);
    }

  private:
    List<int> getScaleRange_tmp = List<int>(2);  // kept in saves, unused
};

}  // namespace game
