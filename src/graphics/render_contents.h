#pragma once

#include <array>
#include <functional>
#include <string>

#include "base/rect.h"
#include "base/ref.h"

namespace morvo {

class Graphics;
class Seb;

// A position, scale and rotation as integers; 4096 means 1. The order is a, b, x, c, d, y.
struct ImageTransform {
    int x = 0, y = 0;
    float scaleX = 1, scaleY = 1, rotate = 0;  // in degrees
    int localX = 0, localY = 0;                // from the position; turned and scaled with it
    int imageTransX = 0, imageTransY = 0;      // same as above
    float imageScaleX = 1, imageScaleY = 1;    // only for the picture

    void SetPosition(int newX, int newY) { x = newX, y = newY; }
    void SetScale(float scale) { SetScale(scale, scale); }
    void SetScale(float sx, float sy) { scaleX = sx, scaleY = sy; }
    void SetRotate(float angle) { rotate = angle; }
    void SetLocalOffset(int dx, int dy) { localX = dx, localY = dy; }

    std::array<int, 6> GetTransform() const;
    std::pair<int, int> GetPoint() const;
    static std::pair<int, int> GetPoint(int x, int y, float scaleX, float scaleY, float rotate,
                                        int localX, int localY) {
        return ImageTransform{x, y, scaleX, scaleY, rotate, localX, localY}.GetPoint();
    }
};

// Something that can be drawn anywhere: a frame of a sprite, a function, or both.
struct RenderContents {
    using RenderMethod = std::function<void(Graphics&, const RectF&)>;

    RenderContents(const Ref<morvo::Seb>& seb, int frame = 0, int blendMode = 0,
                   int32_t blendColor = 0, RenderMethod method = nullptr);
    RenderContents(RenderMethod method, const Rect& area, int blendMode = 0,
                   int32_t blendColor = 0);

    void Draw(Graphics& g, float x, float y) const;
    std::string ToString() const;

    Ref<morvo::Seb> Seb;
    int Frame = 0, BlendMode = 0;  // 0: keeps the mode of the context
    int32_t BlendColor = 0;
    RenderMethod Method;
    Rect Rectangle;
};

}  // namespace morvo
