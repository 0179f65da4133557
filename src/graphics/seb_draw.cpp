/*
 * Draws the layers of a sprite, optionally aligned to an anchor or divided into groups of
 * different depth. The drawing methods lead to DrawLayers, which asks GetSprite for each layer and
 * hands it to DrawSprite. Methods that use the current frame first register the sprite with
 * PushThisFrameRender, and ThisFrameRenderAnimation later advances the registered ones. The Render
 * methods set the depth before they draw.
 */
#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace morvo {

namespace {
// Weak, so that waiting for the next update does not keep a sprite alive.
std::vector<std::weak_ptr<Seb>> drawnSets;  // drawn with their current frame since the last update
int64_t updates = 0;
}  // namespace

bool Seb::autoAnimation_;
int Seb::defaultDepth_;
Seb::DepthDelegate Seb::DepthMethod;

// Must run before currentFrame_ is read, because it may reset it. A sprite last drawn in update 5
// continues in 6 but restarts at 0 in 7. Further draws in the same update return early, so it
// advances only once. A sprite that no shared_ptr owns is not animated.
void Seb::PushThisFrameRender() {
    if (!autoAnimation_ || lastDrawn_ == updates) return;
    auto self = weak_from_this();
    if (self.expired()) return;
    if (lastDrawn_ < updates - 1) currentFrame_ = 0;
    lastDrawn_ = updates;
    drawnSets.push_back(std::move(self));
}

int64_t Seb::GetUpdates() { return updates; }

void Seb::ThisFrameRenderAnimation() {
    // From here on, a draw counts for the new update and registers again. With 4 frames, frame 3
    // is followed by 0.
    updates++;
    for (const auto& weak : std::exchange(drawnSets, {}))
        if (auto set = weak.lock(); set && autoAnimation_ && set->GetMaxFrame() > 0)
            set->currentFrame_ = (set->currentFrame_ + 1) % set->GetMaxFrame();
}

void PushBlend(Graphics& g, const Sprite& sprite) {
    // Alpha 128 in a context dimmed to 128 gives 64. A translucent layer then keeps 191 of the
    // background, the other blends 255.
    int ratio = sprite.color >> 24 & 255;
    if (g.GetRenderModeOperator() == Graphics::OP_REPL && g.GetRenderModeSrcRatio() != 255)
        ratio = std::min(ratio * g.GetRenderModeSrcRatio() / 255, 255);
    g.PushRenderMode(sprite.blend == 3 ? Graphics::OP_SUB : Graphics::OP_ADD, ratio,
                     sprite.blend == 1 ? 255 - ratio : 255);
}

int Seb::Wrap(int frame) const {
    if (GetMaxFrame() < 1) throw std::out_of_range(fmt::format("{}: no frames", name_));
    // Wraps within the normal or the mirrored range: with 12 frames, 10015 becomes 10003.
    return frame / kMirrored * kMirrored + frame % kMirrored % GetMaxFrame();
}

void Seb::DrawSprite(Graphics& g, float x, float y, const Images& img, const CustomImages* custom,
                     const Sprite& sprite) {
    float dx = float(sprite.transX) + offsetX_, dy = float(sprite.transY) + offsetY_;
    // With a local matrix the offset goes into the matrix, otherwise into x and y. Both pushes are
    // undone at the end under the same conditions, so nothing may return in between.
    bool turned = g.CheckLocalMatrix();
    if (turned)
        g.PushMatrix(Matrix::Translate(dx, dy));
    else
        x += dx, y += dy;
    if (sprite.blend) PushBlend(g, sprite);
    float w = float(sprite.w), h = float(sprite.h);
    // The alpha is the strength that PushBlend uses, so shapes are drawn opaque here.
    int32_t color = sprite.color | int32_t(0xFF000000);
    if (sprite.texId >= 0) {
        const Ref<Image>* image = nullptr;
        // A custom picture takes precedence; an empty entry falls back to `img`.
        if (custom)
            if (auto found = custom->find(sprite.texId); found != custom->end() && found->second)
                image = &found->second;
        if (size_t index = size_t(sprite.texId); !image && index < img.size() && img[index])
            image = &img[index];
        if (image) {
            g.SetFlipMode((sprite.reverseU ? Graphics::FLIP_HORIZONTAL : 0) |
                          (sprite.reverseV ? Graphics::FLIP_VERTICAL : 0));
            g.DrawImage(*image, x, y, sprite.u, sprite.v, sprite.w, sprite.h);
            g.SetFlipMode(Graphics::FLIP_NONE);
        } else {
            ReportOnce(fmt::format("sprite set {}: no picture {}", name_, sprite.texId));
        }
    } else if (sprite.texId == TEXID_FRECT) {
        g.FillRect(x, y, w, h, color);
    } else if (sprite.texId == TEXID_RECT) {
        g.DrawRect(x, y, w, h, color);
    } else if (sprite.texId == TEXID_LINE) {
        g.DrawLine(x, y, x + w, y + h, 1, color);
    }
    if (sprite.blend) g.PopRenderMode();
    if (turned) g.PopMatrix();
}

void Seb::DrawLayers(Graphics& g, float x, float y, const Images& img, const CustomImages* custom,
                     int frame, int layer) {
    // Ascending order, so later layers are drawn over earlier ones.
    int from = layer < 0 ? 0 : layer, to = layer < 0 ? GetLayersNum() : layer + 1;
    for (int i = from; i < to; i++)
        if (auto sprite = GetSprite(frame, i)) DrawSprite(g, x, y, img, custom, *sprite);
}

void Seb::Draw(Graphics& g, float x, float y) {
    PushThisFrameRender();
    Draw(g, x, y, currentFrame_, -1);
}
void Seb::Draw(Graphics& g, float x, float y, int frame, int layer) {
    if (!manager_) return;
    DrawLayers(g, x, y, manager_->img, &manager_->CustomImages, Wrap(frame), layer);
}
void Seb::Draw(Graphics& g, float x, float y, const Images& img, int layer) {
    PushThisFrameRender();
    DrawLayers(g, x, y, img, nullptr, currentFrame_, layer);
}
// Passes the frame on as it is, without Wrap.
void Seb::DrawFrame(Graphics& g, float x, float y, const Images& img, int frame, int layer) {
    DrawLayers(g, x, y, img, nullptr, frame, layer);
}
void Seb::DrawFrame(Graphics& g, float x, float y, const Images& img, const CustomImages& custom,
                    int frame, int layer) {
    DrawLayers(g, x, y, img, &custom, frame, layer);
}

std::pair<float, float> Seb::GetAnchorPosition(float x, float y, int frame, int anchor) const {
    constexpr int kHorizontal = 0x07, kVertical = 0x70;
    // On an axis with anchor bits, the edge of the bounding box counts instead of the drawing
    // point: a box that starts at −10 moves x from 100 to 110 before it is aligned.
    Rect rect = GetBoundingRect(frame);
    if (anchor & kHorizontal) x -= float(rect.x);
    if (anchor & kVertical) y -= float(rect.y);
    return Graphics::GetAnchorPositionF(x, y, rect.width, rect.height, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int anchor) {
    PushThisFrameRender();
    DrawAnchor(g, x, y, currentFrame_, -1, anchor);
}
void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int anchor) {
    DrawAnchor(g, x, y, frame, -1, anchor);
}
// Aligns by the box of the whole frame, even for a single layer, so layers drawn one by one stay
// together. It works through the offset of SetOffset, which is 0 afterwards, also after an
// exception.
void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor) {
    struct Offset {
        Seb& seb;
        ~Offset() { seb.offsetX_ = seb.offsetY_ = 0; }
    } restore{*this};
    std::tie(offsetX_, offsetY_) = GetAnchorPosition(0, 0, Wrap(frame), anchor);
    Draw(g, x, y, frame, layer);
}

// Without a depth, that of the position on the ground is used.
float Seb::DepthOf(const DepthInfo& group, float x, float y, float depth) const {
    if (!DepthMethod) return (std::isnan(depth) ? y : depth) + float(group.depth);
    // A given depth only shifts the result. If DepthMethod returns 2 * y, depth 50 at y 10 with a
    // group at 5 gives 50 − 20 + 30 = 60; without a depth it gives 30.
    float base = std::isnan(depth) ? 0 : depth - DepthMethod(x, y);
    return base + DepthMethod(x + float(group.x), y + float(group.y));
}

void Seb::Render(Graphics& g, float x, float y, int frame) { Render(g, x, y, NAN, frame); }
void Seb::Render(Graphics& g, float x, float y, float depth, int frame) {
    for (const DepthInfo& group : GetDepthInfo(Wrap(frame))) Render(g, x, y, depth, frame, group);
}
void Seb::Render(Graphics& g, float x, float y, float depth, int frame, const DepthInfo& group) {
    g.SetDepth(DepthOf(group, x, y, depth));
    for (int i = 0; i < group.length; i++) Draw(g, x, y, frame, group.start + i);
}
void Seb::RenderLayer(Graphics& g, float x, float y, float depth, int frame, int layer) {
    if (layer < 0) return Render(g, x, y, depth, frame);
    // A single layer gets the depth as given, without that of its group.
    g.SetDepth(depth);
    Draw(g, x, y, frame, layer);
}
void Seb::RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int anchor) {
    RenderAnchor(g, x, y, depth, frame, -1, anchor);
}
void Seb::RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int layer,
                       int anchor) {
    if (layer >= 0) {
        g.SetDepth(depth);
        return DrawAnchor(g, x, y, frame, layer, anchor);
    }
    for (const DepthInfo& group : GetDepthInfo(Wrap(frame))) {
        g.SetDepth(DepthOf(group, x, y, depth));
        for (int i = 0; i < group.length; i++) DrawAnchor(g, x, y, frame, group.start + i, anchor);
    }
}

}  // namespace morvo
