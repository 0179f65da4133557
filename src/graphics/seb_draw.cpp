#include <algorithm>
#include <stdexcept>

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/renderer.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace morvo {

int Seb::Wrap(int frame) const {
    if (GetMaxFrame() < 1) throw std::out_of_range(fmt::format("{}: no frames", name_));
    return frame / kMirrored * kMirrored + frame % kMirrored % GetMaxFrame();
}

void Seb::DrawSprite(Graphics& g, float x, float y, const Images& img, const CustomImages* custom,
                     const Sprite& sprite) {
    float dx = float(sprite.transX) + offsetX_, dy = float(sprite.transY) + offsetY_;
    bool turned = g.CheckLocalMatrix();
    if (turned)
        g.PushMatrix(Matrix::Translate(dx, dy));
    else
        x += dx, y += dy;
    if (sprite.blend) {
        int ratio = sprite.color >> 24 & 255;
        if (g.GetRenderModeOperator() == Graphics::OP_REPL && g.GetRenderModeSrcRatio() != 255)
            ratio = std::min(ratio * g.GetRenderModeSrcRatio() / 255, 255);
        g.PushRenderMode(sprite.blend == 3 ? Graphics::OP_SUB : Graphics::OP_ADD, ratio,
                         sprite.blend == 1 ? 255 - ratio : 255);
    }
    float w = float(sprite.w), h = float(sprite.h);
    int32_t color = sprite.color | int32_t(0xFF000000);
    if (sprite.texId >= 0) {
        const Ref<Image>* image = nullptr;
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
    int from = layer < 0 ? 0 : layer, to = layer < 0 ? GetLayersNum() : layer + 1;
    for (int i = from; i < to; i++)
        if (auto sprite = GetSprite(frame, i)) DrawSprite(g, x, y, img, custom, *sprite);
}

void Seb::Draw(Graphics& g, float x, float y, int frame, int layer) {
    if (!manager_) return;
    DrawLayers(g, x, y, manager_->img, &manager_->CustomImages, Wrap(frame), layer);
}
void Seb::Draw(Graphics& g, float x, float y, const Images& img, int layer) {
    DrawLayers(g, x, y, img, nullptr, currentFrame_, layer);
}
void Seb::DrawFrame(Graphics& g, float x, float y, const Images& img, int frame, int layer) {
    DrawLayers(g, x, y, img, nullptr, frame, layer);
}
void Seb::DrawFrame(Graphics& g, float x, float y, const Images& img, const CustomImages& custom,
                    int frame, int layer) {
    DrawLayers(g, x, y, img, &custom, frame, layer);
}

std::pair<float, float> Seb::GetAnchorPosition(float x, float y, int frame, int anchor) const {
    constexpr int kHorizontal = 0x07, kVertical = 0x70;
    Rect rect = GetBoundingRect(frame);
    if (anchor & kHorizontal) x -= float(rect.x);
    if (anchor & kVertical) y -= float(rect.y);
    return Graphics::GetAnchorPositionF(x, y, rect.width, rect.height, anchor);
}

void Seb::DrawAnchor(Graphics& g, float x, float y, int anchor) {
    DrawAnchor(g, x, y, currentFrame_, -1, anchor);
}
void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int anchor) {
    DrawAnchor(g, x, y, frame, -1, anchor);
}
void Seb::DrawAnchor(Graphics& g, float x, float y, int frame, int layer, int anchor) {
    struct Offset {
        Seb& seb;
        ~Offset() { seb.offsetX_ = seb.offsetY_ = 0; }
    } restore{*this};
    std::tie(offsetX_, offsetY_) = GetAnchorPosition(0, 0, Wrap(frame), anchor);
    Draw(g, x, y, frame, layer);
}

void Seb::Render(Graphics& g, float x, float y, float depth, int frame) {
    for (const DepthInfo& group : GetDepthInfo(Wrap(frame))) {
        g.SetDepth(depth + float(group.depth));
        for (int i = 0; i < group.length; i++) Draw(g, x, y, frame, group.start + i);
    }
}
void Seb::RenderLayer(Graphics& g, float x, float y, float depth, int frame, int layer) {
    if (layer < 0) return Render(g, x, y, depth, frame);
    g.SetDepth(depth);
    Draw(g, x, y, frame, layer);
}
void Seb::RenderAnchor(Graphics& g, float x, float y, float depth, int frame, int anchor) {
    auto [dx, dy] = GetAnchorPosition(0, 0, Wrap(frame), anchor);
    Render(g, x + dx, y + dy, depth, frame);
}

}  // namespace morvo
