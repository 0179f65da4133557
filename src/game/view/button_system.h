#pragma once
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Subset;

// Buttons that are entities: on the screen, or hanging on something in the world. Every touch of
// the world comes through here and goes on as `ButtonTouch`.
class ButtonSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;

  private:
    void OnTouchEvent(const morvo::TouchEvent& event);
    void DrawButtons(morvo::Graphics& g, bool dynamic);

    Subset* subset_ = nullptr;
};

}  // namespace game
