#pragma once
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
template <class T>
struct Vector2D;
}  // namespace morvo
namespace game {
class Entity;

// A tap on a building shows for a while the land that it brings to its town, and buttons to give it
// staff or to move it.
class TownAreaRenderSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;
    void OnPause() override { WithdrawButtons(); }  // they would take touches that choose a place

  private:
    void OnCameraTouchClick(const morvo::Vector2D<int>& point);
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);
    void OfferButton(Entity& building, int seb, int frame, int button, int offsetY);
    void WithdrawButtons();

    Entity* focusEntity_ = nullptr;
    int frame_ = 0;  // frames until it disappears
};

}  // namespace game
