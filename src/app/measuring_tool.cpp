/*
 * Keeps a list of rectangles in game pixels and draws them over a surface with their position and
 * size. Update turns a press into Grasp, which puts the touched rectangle at the end of measured,
 * and then lets the mouse move the free corner of that one. Draw paints the list without looking
 * at Shift. The state lives in measured and last, which all surfaces share.
 */
#include "app/measuring_tool.h"

#include <algorithm>

#include "app/surface_base.h"
#include "base/config.h"
#include "graphics/graphics.h"
#include "host/host.h"

namespace morvo {
namespace {

using Corner = std::array<int, 2>;
// Two opposite corners in any order; Draw sorts them.
struct Measured {
    Corner fixed, moving;
};
std::vector<Measured> measured;  // the last one touched is at the end
Mouse last;

// Takes the nearest corner, or starts a new rectangle.
void Grasp(Corner at) {
    constexpr int kReach = 6;
    // Stays like this if no corner is within reach: a new rectangle of size 0.
    Measured grasped{at, at};
    size_t from = measured.size();
    int nearest = kReach * kReach;
    for (size_t i = 0; i < measured.size(); i++) {
        auto [a, b] = measured[i];
        // The same rectangle four times, with a different corner as the moving one and the
        // opposite corner fixed.
        for (const Measured& held :
             {Measured{a, b}, {b, a}, {{a[0], b[1]}, {b[0], a[1]}}, {{b[0], a[1]}, {a[0], b[1]}}}) {
            int dx = held.moving[0] - at[0], dy = held.moving[1] - at[1];
            // Compares squares: 4 and 4 pixels away gives 32, which is within 36, but 5 and 4
            // gives 41. At equal distance the later rectangle wins.
            if (dx * dx + dy * dy > nearest) continue;
            nearest = dx * dx + dy * dy;
            grasped = held;
            from = i;
        }
    }
    if (from < measured.size()) measured.erase(measured.begin() + from);
    measured.push_back(grasped);
}

void DrawLabel(Graphics& g, const std::string& text, int x, int y, int anchor) {
    auto [left, top] = Graphics::GetAnchorPositionF(x, y, g.StringWidthF(text), 8, anchor);
    g.FillRect(left, top, g.StringWidthF(text), 8, Graphics::BLACK);
    g.DrawString(text, left, top, Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP, Graphics::WHITE);
}

}  // namespace

bool MeasuringTool::Update(const Mouse& mouse, const SurfaceBase& surface) {
    Host& host = Host::Get();
    // Forgetting the buttons makes one that is still held count as a new press when Shift is held
    // again.
    if (!Config::DEBUG || !(host.IsKeyHeld(Key::LeftShift) || host.IsKeyHeld(Key::RightShift)))
        return last = {}, false;
    Corner at = surface.ScreenTouchToLocal(mouse.x, mouse.y);
    // The far edges are included, so that a rectangle can span the whole picture.
    at = {std::clamp(at[0], 0, surface.GetGameWidth()),
          std::clamp(at[1], 0, surface.GetGameHeight())};
    if (mouse.left && !last.left)
        Grasp(at);
    else if (mouse.left && !measured.empty())
        measured.back().moving = at;
    if (mouse.right && !last.right && !measured.empty()) measured.pop_back();
    last = mouse;
    return true;
}

void MeasuringTool::Draw(Graphics& g, const SurfaceBase& surface) {
    if (measured.empty()) return;
    g.SetRenderRect(surface.GetX(), surface.GetY(), surface.GetWidth(), surface.GetHeight());
    g.Scale(surface.GetScaleRatio());
    g.PushFont(6);
    for (const auto& [a, b] : measured) {
        int x = std::min(a[0], b[0]), y = std::min(a[1], b[1]);
        int w = std::abs(a[0] - b[0]), h = std::abs(a[1] - b[1]);
        g.DrawRect(x - 1, y - 1, w + 1, h + 1, Graphics::RED);
        for (int left : {x, x + w})  // its corners
            for (int top : {y, y + h}) g.FillRect(left - 1, top - 1, 2, 2, Graphics::FUCHSIA);
        DrawLabel(g, fmt::format("{},{}", x, y), x, std::max(y - 10, 0),
                  Graphics::ANCHOR_LEFT | Graphics::ANCHOR_TOP);
        DrawLabel(g, fmt::format("{}x{}", w, h), x + w,
                  std::min(y + h + 10, surface.GetGameHeight()),
                  Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_BOTTOM);
    }
    g.PopFont();
    g.Scale(100);
    g.ClearRenderRect();
}

}  // namespace morvo
