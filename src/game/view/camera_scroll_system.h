#pragma once
#include <functional>
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/system.h"

namespace game {

// Flies the camera to a place while the rest of the world waits and touches are deaf.
class CameraScrollSystem final : public BaseSystem {
  public:
    enum { FLAG_BOSS = 2 };  // with the bands that announce a boss
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;

    // A length of −1 follows from the distance. In an edit mode the flight waits until the player
    // has placed what he holds; to a find, until a quiet moment.
    void StartScrollCamera(int targetXi, int targetYi, std::function<void()> arrived = {},
                           int flags = 0, int length = -1);
    static bool IsScrollingCamera() { return duringCamera_; }
    void ResetScrollCamera();
    // This frame of a flight to the cell. Answers whether it was the last.
    bool ScrollCameraEasing(int xi, int yi, int frame, int length);
    // One step towards the cell, slower as it comes near. Answers whether the view was there.
    bool ScrollCamera(int xi, int yi, float speed);

  private:
    void HoldWorld(bool hold);
    Pos CornerAround(int xi, int yi) const;  // of a view with this cell in its middle

    struct Flight {
        Location target;
        std::function<void()> arrived;
        int flags, length;
    };
    static bool MustWait(const Flight& flight);
    std::vector<Flight> waiting_;
    Pos from_;  // the corner of the view
    Location target_;
    int scrollLength_ = 0, scrollFrame_ = 0, flags_ = 0;
    std::function<void()> arrived_;
    static inline bool duringCamera_ = false;
};

}  // namespace game
