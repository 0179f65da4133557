/*
 * Computes integer transforms for pictures and draws contents made of a sprite frame, a function,
 * or both. GetTransform does the arithmetic, and GetPoint takes the position out of its result.
 * Draw puts the output of the function over the sprite, both under the same blend mode.
 */
#include "graphics/render_contents.h"

#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/seb.h"

namespace morvo {

std::array<int, 6> ImageTransform::GetTransform() const {
    float s = FastMath::Sin(rotate), c = FastMath::Cos(rotate);
    // The offsets are scaled, then turned, but ignore imageScaleX and imageScaleY. Without
    // rotation, x = 100, scaleX = 2 and localX = 10 give 120, stored as 491520.
    float dx = scaleX * float(localX + imageTransX), dy = scaleY * float(localY + imageTransY);
    // Cuts towards zero. Positions must stay below 2^31 / 4096 = 524288 to fit.
    auto whole = [](float value) { return int(value * 4096); };
    return {whole(imageScaleX * c * scaleX),   whole(-s * scaleY * imageScaleY),
            whole(float(x) + c * dx - s * dy), whole(s * scaleX * imageScaleX),
            whole(c * scaleY * imageScaleY),   whole(float(y) + s * dx + c * dy)};
}

std::pair<int, int> ImageTransform::GetPoint() const {
    auto transform = GetTransform();
    return {transform[2] / 4096, transform[5] / 4096};
}

// The sprite must not be null, because its bounds are read here.
RenderContents::RenderContents(const Ref<morvo::Seb>& seb, int frame, int blendMode,
                               int32_t blendColor, RenderMethod method)
    : Seb(seb),
      Frame(frame),
      BlendMode(blendMode),
      BlendColor(blendColor),
      Method(std::move(method)),
      Rectangle(seb->GetBoundingRect(frame)) {}

RenderContents::RenderContents(RenderMethod method, const Rect& area, int blendMode,
                               int32_t blendColor)
    : BlendMode(blendMode), BlendColor(blendColor), Method(std::move(method)), Rectangle(area) {}

void RenderContents::Draw(Graphics& g, float x, float y) const {
    if (BlendMode) g.PushBlendMode(BlendMode, BlendColor);
    if (Seb) Seb->Draw(g, x, y, Frame, -1);
    if (Method) {
        bool local = g.CheckLocalMatrix();  // then matrices work around the position of the whole
        // The exchange leaves 0 for the method: with x = 30 and Rectangle.x = -8, its area starts
        // at -8 instead of 22.
        if (local) g.BeginLocalCoordination(std::exchange(x, 0.f), std::exchange(y, 0.f));
        Method(g, {x + float(Rectangle.x), y + float(Rectangle.y), float(Rectangle.width),
                   float(Rectangle.height)});
        if (local) g.EndLocalCoordination();
    }
    if (BlendMode) g.PopBlendMode();
}

std::string RenderContents::ToString() const { return Seb ? Seb->GetName() : "RenderContents"; }

}  // namespace morvo
