/*
 * Draws gauges and scroll bars from plain numbers, without keeping any state between calls. The
 * meter functions share DrawMeter, which paints the fixed layers of a sprite and hands the filling
 * to a callback that cuts it to length in its own direction. Both scroll bars go through DrawBar,
 * which swaps the axis for the knob and is built from filled rectangles instead of sprites.
 */
#include "game/view/meters.h"

#include <algorithm>

#include "base/deref.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game::AppData {

namespace {

// u and v are counted from the sprite's own corner within its image, so a part of the sprite can
// be cut out. The sprite's offset is added to the target position.
void DrawPart(Graphics& g, const ResourceManager& res, const Sprite& s, int x, int y, int u, int v,
              int w, int h) {
    g.DrawImage(res.GetImage(s.texId), x + s.transX, y + s.transY, s.u + u, s.v + v, w, h);
}

// Values above 100 percent fill the meter completely, and a tiny value still shows one pixel. With
// full = 50, a ratio of 30 gives 15, and a ratio of 1 gives 0, raised to 1.
int FillLength(int full, int ratio) { return std::max(full * std::min(ratio, 100) / 100, 1); }

template <class DrawFill>
void DrawMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y, int ratio,
               int frame, bool covered, DrawFill fill) {
    auto sprites = Deref(res.seb[sebId].get()).GetSprites(frame);
    auto whole = [&](size_t layer) {
        if (layer < sprites.size() && sprites[layer] && sprites[layer]->texId >= 0)
            DrawPart(g, res, *sprites[layer], x, y, 0, 0, sprites[layer]->w, sprites[layer]->h);
    };
    // The order matters: the cover of the empty meter comes before the filling, which would
    // otherwise be hidden. Layers that are missing or have no image are skipped, and at a ratio of
    // 0 or less there is no filling.
    whole(0);
    if (covered) whole(2);
    if (ratio > 0 && sprites.size() > 1 && sprites[1] && sprites[1]->texId >= 0) fill(*sprites[1]);
}

}  // namespace

void DrawHorizontalMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y,
                         int ratio, int frame, int from) {
    DrawMeter(g, res, sebId, x, y, ratio, frame, true, [&](const Sprite& s) {
        int length = FillLength(s.w, ratio);
        // From the right, only the target moves; the cut still begins at the left of the picture.
        // For a width of 50 and a length of 15 the shift is 35.
        DrawPart(g, res, s, x + (from & METER_RIGHT ? s.w - length : 0), y, 0, 0, length, s.h);
    });
}

void DrawHorizontalMeter(Graphics& g, int sebId, int x, int y, int ratio, int frame, int from) {
    DrawHorizontalMeter(g, Deref(GetResourceManager(RSRES_COM)), sebId, x, y, ratio, frame, from);
}

void DrawHorizontalRedZoneMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y,
                                int ratio, int redZoneRatio) {
    // Frame 1 is used as soon as the ratio is at or below the red zone, the border included.
    DrawHorizontalMeter(g, res, sebId, x, y, ratio, redZoneRatio >= ratio ? 1 : 0);
}

void DrawVerticalMeter(Graphics& g, const ResourceManager& res, int sebId, int x, int y, int ratio,
                       int frame) {
    DrawMeter(g, res, sebId, x, y, ratio, frame, false, [&](const Sprite& s) {
        int length = FillLength(s.h, ratio);
        // Target and cut are moved down by the same amount, so the picture stays in place and is
        // uncovered from the bottom upwards.
        DrawPart(g, res, s, x, y + s.h - length, 0, s.h - length, s.w, length);
    });
}

// ---- Scroll bars

static void DrawBar(Graphics& g, int x, int y, int w, int h, bool vertical, int max, int numView,
                    int pos, int alpha, bool alwaysShow) {
    // Lists that fit completely have no knob, and the bar itself is only drawn for them with
    // alwaysShow. The check for numView < max also keeps max above 0 for the division below.
    bool scrolls = numView > 0 && numView < max;
    if (alpha <= 0 || (!alwaysShow && !scrolls)) return;
    auto fill = [&](int fx, int fy, int fw, int fh, int32_t color) {
        if (fw > 0 && fh > 0) g.FillRect(fx, fy, fw, fh, color);
    };
    g.PushRenderMode(alpha < 255 ? Graphics::OP_ADD : Graphics::OP_REPL, alpha, 255 - alpha);
    fill(x, y, w, h, DEF_SCROLL_BAR_BORDER_COLOR);
    fill(x + 1, y + 1, w - 2, h - 2, DEF_SCROLL_BAR_BG_COLOR);
    if (scrolls) {
        // The border takes one pixel at each end. With h = 102, max = 20 and numView = 5, the
        // track is 100 and the knob 25 long; pos = 15, the last position, gives at = 15 * 75 / 15
        // = 75, so the knob ends exactly at the end of the track. pos is not limited here and has
        // to lie between 0 and max - numView.
        int track = (vertical ? h : w) - 2;
        int length = std::max(numView * track / max, 4);
        int at = pos * (track - length) / std::max(max - numView, 1);
        auto knob = [&](int inset, int32_t color) {
            if (vertical)
                fill(x + 1 + inset, y + 1 + at + inset, w - 2 - 2 * inset, length - 2 * inset,
                     color);
            else
                fill(x + 1 + at + inset, y + 1 + inset, length - 2 * inset, h - 2 - 2 * inset,
                     color);
        };
        knob(0, DEF_SCROLL_BAR_KNOB_BORDER_COLOR);
        knob(1, DEF_SCROLL_BAR_KNOB_BG_COLOR);
    }
    g.PopRenderMode();
}

void DrawScrollBar(Graphics& g, int x, int y, int width, int height, int max, int numView, int pos,
                   int alpha, bool alwaysShow) {
    DrawBar(g, x, y, width, height, true, max, numView, pos, alpha, alwaysShow);
}

void DrawHorizontalScrollBar(Graphics& g, int x, int y, int width, int height, int max, int numView,
                             int pos, int alpha, bool alwaysShow) {
    DrawBar(g, x, y, width, height, false, max, numView, pos, alpha, alwaysShow);
}

}  // namespace game::AppData
