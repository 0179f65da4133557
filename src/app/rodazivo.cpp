/*
 * Draws the loading sign, the cursor and the parts of a window from the sprites of resource, and
 * draws nothing while it is null.
 */
#include "app/rodazivo.h"

#include <algorithm>

#include "base/deref.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace morvo {

void Rodazivo::DrawConnectingAnim(Graphics& g, float x, float y, int64_t elapsedMs) {
    if (!resource) return;
    constexpr float kSize = 0.13f;
    g.PushMatrix(Matrix::Scale(kSize, kSize, 0, 0));
    // A step of 30 degrees every 100 ms, so a turn takes 1.2 seconds: 950 ms gives 9 * 30 = 270.
    g.PushMatrix(Matrix::Rotate(elapsedMs / 100 % 12 * 30, 0, 0));
    resource->DrawSeb(g, x, y, CONNECTING_ANIM, 0);
    g.PopMatrix();
    g.PopMatrix();
}

void Rodazivo::DrawCursor(Graphics& g, float x, float y, int frame) {
    if (!resource) return;
    Seb& cursor = Deref(resource->seb[SCREEN_CURSOR].get());
    // At least 1, because a remainder by 0 is undefined.
    cursor.Draw(g, x, y, frame % std::max(cursor.GetMaxFrame(), 1), -1);
}

void Rodazivo::DrawWindow(Graphics& g, float x, float y, int width, int height) {
    constexpr int kBorder = 8, kBoard = 9;  // first layer of the board
    if (!resource) return;
    Seb& window = Deref(resource->seb[WINDOW].get());
    // The given rectangle is the inside: for a width of 100 the frame is 116 wide.
    window.DrawRectLayer(g, x - kBorder, y - kBorder, width + 2 * kBorder, height + 2 * kBorder, 0,
                         0);
    window.DrawHorizontalLayer(g, x, y, width, 0, kBoard);
}

void Rodazivo::DrawBar(Graphics& g, float x, float y, int width, Bar bar) {
    if (resource) Deref(resource->seb[WINDOW].get()).DrawHorizontalLayer(g, x, y, width, bar, 0);
}

}  // namespace morvo
