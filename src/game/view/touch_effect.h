#pragma once

#include <functional>
#include <vector>

#include "app/surface_base.h"
#include "game/game.h"

namespace game {

// The short glow with which whatever was touched answers: it swells, fades and is gone after 400
// ms. Drawn over everything.
struct TouchEffect {
    static constexpr int kLifeMs = 400;
    const SurfaceBase* surface;
    float x, y;                    // game pixels of the surface
    float speedX = 0, speedY = 0;  // pixels a second
    float width = 0, height = 0;   // of the picture, which swells about its middle
    // Draws what was touched; `size` grows from 1 for those that do not just swell about their
    // middle.
    std::function<void(Graphics&, float x, float y, float size)> draw;
    int64_t begin = 0;
};

class TouchEffectManager {
  public:
    static TouchEffectManager& GetInstance();
    void Add(TouchEffect effect);
    void RemoveSurface(const SurfaceBase* surface);
    void Clear() { effects_.clear(); }
    void Draw(Graphics& g);
    void Frame();  // forgets those that have ended

  private:
    std::vector<TouchEffect> effects_;
};

}  // namespace game
