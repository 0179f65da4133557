/*
 * Draws lines, rectangles, arcs and other plain shapes in the current colour of state_. Upright
 * shapes become rectangles on the white texture page, and slanted or round ones become polygons of
 * four corners. Arcs are cut into short parts by WalkArc, and OnEllipse gives the corners of each
 * part. Overloads with a colour set it through WithColor, call the plain version and so leave the
 * colour of the caller unchanged.
 */
#include <algorithm>
#include <cmath>

#include "base/config.h"
#include "graphics/graph.h"
#include "graphics/graphics_state.h"
#include "graphics/renderer.h"

namespace morvo {

namespace {

using Point = Graphics::State::Point;

// Changes the colour while this object exists.
struct WithColor {
    // The old colour is read before the new one is set. The object needs a name: an unnamed one
    // would end, and restore the colour, before anything is drawn.
    WithColor(Graphics& g, int32_t color) : g(g), old(g.GetColor()) { g.SetColor(color); }
    ~WithColor() { g.SetColor(old); }
    Graphics& g;
    int32_t old;
};

void CountShape() {
    if (Config::COUNT_ENABLE) Config::drawShapeCount_++;
}

// Angles are in degrees, start at the right and run counterclockwise, because the sine is
// subtracted. In an area of 20 by 10 at 0, 0, an angle of 90 gives 10, 0. The inset shortens both
// radii.
Point OnEllipse(const Graphics::State::Area& area, float angle, float inset = 0) {
    return {area.x + area.w / 2 + (area.w / 2 - inset) * FastMath::Cos(angle),
            area.y + area.h / 2 - (area.h / 2 - inset) * FastMath::Sin(angle)};
}

// Calls visit(from, to) for each part of the arc. It is cut at multiples of the step.
template <class Visit>
void WalkArc(float start, float arc, float step, Visit visit) {
    // Start -30 and arc 60 become 330 to 390, which a step of 16 cuts at 336, 352, 368 and 384.
    // The cuts do not depend on the start, so arcs with the same step share their points.
    start = std::fmod(start, 360.f);
    arc = std::clamp(arc, -360.f, 360.f);
    if (start < 0) start += 360;
    if (arc < 0) start += arc, arc = -arc;
    float end = start + arc;
    for (float from = start; from < end;) {
        // The small addition counts a value just below a multiple as that multiple. Otherwise
        // rounding could add a tiny part there.
        float to = std::min(end, step * (std::floor(from / step + 0.001f) + 1));
        visit(from, to);
        from = to;
    }
}

}  // namespace

void Graphics::FillRect(float x, float y, float w, float h) {
    State& s = *state_;
    CountShape();
    // The source has no size, so the whole rectangle takes its colour from one point of the white
    // page.
    s.AddRect({x, y}, {x, y, w, h}, Renderer::Get().pages.White(), {1, 1, 0, 0},
              s.ShapePasses(s.color));
}
void Graphics::FillRect(float x, float y, float w, float h, int32_t color) {
    WithColor with(*this, color);
    FillRect(x, y, w, h);
}

void Graphics::FillRectPoint(float left, float top, float right, float bottom) {
    FillRect(left, top, right - left, bottom - top);
}
void Graphics::FillRectPoint(float left, float top, float right, float bottom, int32_t color) {
    FillRect(left, top, right - left, bottom - top, color);
}
void Graphics::FillClipRect(float x, float y, float w, float h) {
    State& s = *state_;
    // AddUpright takes two corners instead of a size and gets no anchor. This rectangle is not
    // counted as a shape.
    s.AddUpright(x, y, x + w, y + h, Renderer::Get().pages.White(), {1, 1, 0, 0},
                 s.ShapePasses(s.color));
}

void Graphics::DrawRect(float x, float y, float w, float h) {
    State& s = *state_;
    CountShape();
    // The outline covers w + 1 by h + 1: with w 4 and h 3 it is 5 by 4. The sides leave out the
    // first and last row, so no corner is drawn twice, which would show with translucent colours.
    // The order matters, as `count` drops sides from the end.
    const State::Area sides[] = {
        {x, y, w + 1, 1}, {x + w, y + 1, 1, h - 1}, {x, y + h, w + 1, 1}, {x, y + 1, 1, h - 1}};
    auto passes = s.ShapePasses(s.color);
    int count = h < 1 ? 1 : w < 1 ? 3 : 4;  // one row has no sides; one column has only one
    for (int i = 0; i < count; i++)
        s.AddRect({x, y}, sides[i], Renderer::Get().pages.White(), {1, 1, 0, 0}, passes);
}
void Graphics::DrawRect(float x, float y, float w, float h, int32_t color) {
    WithColor with(*this, color);
    DrawRect(x, y, w, h);
}
// Here the outline lies inside w by h, since DrawRect covers one more in each direction.
void Graphics::DrawRect2(float x, float y, float w, float h) { DrawRect(x, y, w - 1, h - 1); }
void Graphics::DrawRect2(float x, float y, float w, float h, int32_t color) {
    DrawRect(x, y, w - 1, h - 1, color);
}

void Graphics::DrawRectPoint(float left, float top, float right, float bottom) {
    DrawRect2(left, top, right - left, bottom - top);
}
void Graphics::DrawRectPoint(float left, float top, float right, float bottom, int32_t color) {
    DrawRect2(left, top, right - left, bottom - top, color);
}

void Graphics::DrawLine(float x1, float y1, float x2, float y2, float lineWidth) {
    float dx = x2 - x1, dy = y2 - y1;
    if (lineWidth == 1 && (dx == 0 || dy == 0)) {
        // The line includes both ends, in any order.
        FillRect(std::min(x1, x2), std::min(y1, y2), std::abs(dx) + 1, std::abs(dy) + 1);
        return;
    }
    // Counted only here, because FillRect counts the straight lines above.
    CountShape();
    float length = std::hypot(dx, dy);
    // Two equal ends have no direction to divide by. With a width of 1 they were already drawn as
    // a dot above.
    if (length == 0) return;
    float nx = dy / length, ny = -dx / length;
    // An odd width cannot be split evenly: 3 gives 1 below and 2 above. For a line to the right,
    // that is from y + 1 to y - 2.
    float below = float(int(lineWidth / 2)), above = lineWidth - below;
    state_->FillPolygon({x1, y1}, {{x1 - nx * below, y1 - ny * below},
                                   {x2 - nx * below, y2 - ny * below},
                                   {x2 + nx * above, y2 + ny * above},
                                   {x1 + nx * above, y1 + ny * above}});
}
void Graphics::DrawLine(float x1, float y1, float x2, float y2, float lineWidth, int32_t color) {
    WithColor with(*this, color);
    DrawLine(x1, y1, x2, y2, lineWidth);
}

void Graphics::DrawArc(float x, float y, float w, float h, float startAngle, float arcAngle,
                       float lineWidth) {
    CountShape();
    State::Area area{x, y, w, h};
    // Larger arcs get more parts. 50 by 50 gives 48 parts of 7.5 degrees to a full circle. The
    // lower limit keeps the step positive for negative sizes too.
    float step = 360.f / float(std::max(int(((w + h) * 2 / 50 + 1) * 8 + 8), 8));
    WalkArc(startAngle, arcAngle, step, [&](float from, float to) {
        // The width of the line grows inwards, so the outer edge stays on the given area.
        state_->FillPolygon({x, y}, {OnEllipse(area, from, lineWidth), OnEllipse(area, from),
                                     OnEllipse(area, to), OnEllipse(area, to, lineWidth)});
    });
}
void Graphics::DrawArc2(float x, float y, float w, float h, float startAngle, float arcAngle) {
    DrawArc(x, y, w - 1, h - 1, startAngle, arcAngle, 1);
}

void Graphics::FillArc(float x, float y, float w, float h, float startAngle, float arcAngle) {
    CountShape();
    State::Area area{x, y, w, h};
    Point centre{x + w / 2, y + h / 2};
    WalkArc(startAngle, arcAngle, 16, [&](float from, float to) {
        // Two parts of 8 degrees become one quad.
        state_->FillPolygon({x, y}, {centre, OnEllipse(area, from),
                                     OnEllipse(area, (from + to) / 2), OnEllipse(area, to)});
    });
}
void Graphics::FillArc(float x, float y, float w, float h, float startAngle, float arcAngle,
                       int32_t color) {
    WithColor with(*this, color);
    FillArc(x, y, w, h, startAngle, arcAngle);
}

// Four quarter circles and three columns that do not overlap them. With w 20, h 10 and r 3 the
// columns are 3, 14 and 3 wide, the outer ones 4 high. r should be at most half the shorter side,
// or w - d or h - d becomes negative. One call counts as seven shapes.
void Graphics::FillRoundRect(float x, float y, float w, float h, float r) {
    float d = 2 * r;
    FillArc(x, y, d, d, 90, 90);
    FillArc(x + w - d, y, d, d, 0, 90);
    FillArc(x + w - d, y + h - d, d, d, 270, 90);
    FillArc(x, y + h - d, d, d, 180, 90);
    FillRect(x, y + r, r, h - d);
    FillRect(x + r, y, w - d, h);
    FillRect(x + w - r, y + r, r, h - d);
}
void Graphics::FillRoundRect(float x, float y, float w, float h, float r, int32_t color) {
    WithColor with(*this, color);
    FillRoundRect(x, y, w, h, r);
}

void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3) {
    CountShape();
    // FillPolygon is given four corners, so the last one is repeated.
    state_->FillPolygon({x1, y1}, {{x1, y1}, {x2, y2}, {x3, y3}, {x3, y3}});
}
void Graphics::FillTriangle(float x1, float y1, float x2, float y2, float x3, float y3,
                            int32_t color) {
    WithColor with(*this, color);
    FillTriangle(x1, y1, x2, y2, x3, y3);
}

// This is an ordinary filled rectangle in background_, and the colour set before is back
// afterwards.
void Graphics::ClearRect(float x, float y, float w, float h) { FillRect(x, y, w, h, background_); }

}  // namespace morvo
