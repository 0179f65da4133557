#pragma once

#include <functional>
#include <vector>

#include "app/surface_base.h"
#include "game/game.h"

namespace game {

// A short glow over anything that was touched. It grows, fades and disappears after 400 ms. It is
// drawn over everything else.
struct TouchEffect {
    static constexpr int kLifeMs = 400;
    enum Id { ID_BUTTON, ID_HUMAN = 2, ID_TAB = 4 };
    const SurfaceBase* surface;
    float x, y;                    // game pixels of the surface
    float speedX = 0, speedY = 0;  // pixels per second
    float width = 0, height = 0;   // of the picture, which grows around its middle
    // Draws the touched thing. `steps` counts from 0, for effects that do more than grow around
    // their middle.
    std::function<void(Graphics&, float x, float y, int steps)> draw;
    Id id = ID_BUTTON;
    int64_t key = 0;  // of the touch area (TouchComponent::GetKey)
    int64_t begin = 0;
};

class TouchEffectManager {
  public:
    static TouchEffectManager& GetInstance();
    void Add(TouchEffect effect);
    void RemoveEffect(int index);  // 0 is the oldest
    void RemoveId(int id);
    void RemoveSurface(const SurfaceBase* surface);
    void RemoveComponentId(const SurfaceBase* surface, int componentId);
    void RemoveComponentKey(const SurfaceBase* surface, int64_t key);
    const std::vector<TouchEffect>& effects() const { return effects_; }
    void Clear() { effects_.clear(); }
    void Draw(Graphics& g);
    void Frame();  // removes effects that have ended

  private:
    std::vector<TouchEffect> effects_;
};

}  // namespace game
