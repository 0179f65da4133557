/*
 * Draws outlines, boxes, vertical gradients and gauge bars as plain rectangles or one scaled
 * image; the gauge with two colours is built from two boxes without outlines.
 */
#include "graphics/shape.h"

#include <algorithm>

#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace morvo {

void Shape::DrawRect(Graphics& g, float x, float y, float w, float h,
                     std::span<const int32_t> colors) {
    for (int32_t color : colors) {
        g.DrawRect2(x, y, w, h, color);
        x++, y++, w -= 2, h -= 2;
    }
}

void Shape::DrawBox(Graphics& g, float x, float y, float w, float h,
                    std::span<const int32_t> colors) {
    // The size is unsigned, so size() - 1 would wrap around for an empty list.
    if (colors.empty()) return;
    DrawRect(g, x, y, w, h, colors.first(colors.size() - 1));
    auto border = float(colors.size() - 1);
    // A last colour whose alpha byte is 0 leaves the inside undrawn. The cast is needed because
    // colours with a high alpha are negative.
    if (uint32_t(colors.back()) >= 0x1000000)
        g.FillRect(x + border, y + border, w - 2 * border, h - 2 * border, colors.back());
}

void Shape::FillGradationRectV(Graphics& g, int x, int y, int w, int h, int32_t startColor,
                               int32_t endColor, int step) {
    if (w < 1 || h < 1) return;
    // A step below 1 would keep the loop from ending.
    step = std::max(step, 1);
    int row = 0;
    // The last 1 to `step` rows are left for endColor. With h = 10 and step = 4, bands start at
    // rows 0 and 4 with 0 and 40 percent, and the final fill takes rows 8 and 9.
    for (; row < h - step; row += step) {
        int percent = row * 100 / h;
        auto part = [&](int shift) {
            int from = startColor >> shift & 255, to = endColor >> shift & 255;
            return from + (to - from) * percent / 100;
        };
        g.FillRect(x, y + row, w, step, Graphics::GetColorOfRGB(part(16), part(8), part(0)));
    }
    g.FillRect(x, y + row, w, h - row, endColor | int32_t(0xFF000000));
}

void Gauge::Draw(Graphics& g, int x, int y, int w, int h, int32_t color, int32_t bgColor,
                 int rate) {
    auto fill = float(std::clamp(w * rate / 100, 0, 100));
    Shape::DrawBox(g, x, y, w, h, {bgColor});
    Shape::DrawBox(g, x, y, fill, h, {color});
}

void Gauge::Draw(Graphics& g, int x, int y, ResourceManager& set, int seb, int rate, int scale) {
    auto sprite = set.seb[seb]->GetSprite(0, 0);
    if (!sprite) return;
    // `shown` counts pixels of the sprite, `width` those on the target: rate 50, a sprite 64 wide
    // and scale 200 give 32 and 64.
    int shown = rate * sprite->w / 100, width = scale * shown / 100;
    if (rate >= 1 && (!shown || !width)) shown = width = 1;  // only an empty bar looks empty
    g.DrawScaledImage(set.img[sprite->texId], x, y, width, scale * sprite->h / 100, 0, 0, shown,
                      sprite->h);
}

}  // namespace morvo
