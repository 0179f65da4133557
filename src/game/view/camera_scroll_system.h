#pragma once
#include <functional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {

// Moves the camera to a place. Meanwhile the world stands still and touches are ignored.
class CameraScrollSystem final : public BaseSystem {
  public:
    enum { FLAG_BOSS = 2 };  // shows the bands that announce a boss
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    // With the length −1 the duration depends on the distance. In an edit mode the movement waits
    // until the player has placed the thing.
    void StartScrollCamera(int targetXi, int targetYi, std::function<void()> arrived = {},
                           int flags = 0, int length = -1);
    static bool IsScrollingCamera() { return duringCamera_; }
    void ResetScrollCamera();
    // One frame of a movement to the cell. Returns true in the last frame.
    bool ScrollCameraEasing(int xi, int yi, int frame, int length);
    // One step towards the cell; steps get smaller near the goal. Returns whether the camera was
    // already there.
    bool ScrollCamera(int xi, int yi, float speed);

  private:
    void HoldWorld(bool hold);
    Pos CornerAround(int xi, int yi) const;  // of a view with this cell in the middle

    struct Flight {
        Location target;
        std::function<void()> arrived;
        int flags, length;
    };
    std::vector<Flight> waiting_;
    Pos from_;  // corner of the view at the start
    Location target_;
    int scrollLength_ = 0, scrollFrame_ = 0, flags_ = 0;
    std::function<void()> arrived_;
    static inline bool duringCamera_ = false;
};

}  // namespace game
