/*
 * Draws two links and registers their touch areas in the same step, so the drawing code needs no
 * separate touch handling. DrawLink does both for one sprite, while its callers choose the sprite,
 * the frame and the page. Both links can use the same touchId because their values differ.
 */
#include "app/canvas.h"
#include "app/rodazivo.h"
#include "app/surface_manager_base.h"
#include "base/config.h"
#include "base/deref.h"
#include "base/hooks.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

// Small pictures that open a page of the service when they are touched.
namespace morvo {
namespace {

constexpr int PRIVACY_POLICY = 15, CURRENCY_POLICY = 16;  // sprites

// Draws the picture, or its pressed version while it is touched. Returns its area.
Rect DrawLink(Graphics& g, int x, int y, int anchor, Seb& seb, int frame, int touchId, int value,
              const std::string& page) {
    constexpr int kMargin = 10;
    Rect box = seb.GetBoundingRect(frame);
    // The anchor applies to the bounding box of the picture. Draw gets the position without the
    // offset of the box, which need not start at the origin of the sprite.
    auto [left, top] = Graphics::GetAnchorPosition(x, y, box.width, box.height, anchor);
    SurfaceBase* surface = SurfaceManagerBase::GetCurrentSurface();
    // Answers for an area that was registered earlier. The pressed picture is the frame after the
    // normal one.
    bool isTouched = surface && surface->CheckTouch(touchId, value);
    seb.Draw(g, float(left - box.x), float(top - box.y), frame + isTouched, -1);
    // The area lies in the coordinates of the surface, so the origin of g is added. FLAG_SAME_ID
    // ignores a finger that was pressed on an area with another id.
    if (surface)
        surface->AddTouchComponent(
            touchId, left + g.GetOriginX() - kMargin, top + g.GetOriginY() - kMargin,
            box.width + 2 * kMargin, box.height + 2 * kMargin, value,
            TouchOption::Create(TouchOption::FLAG_SAME_ID)
                .OnTouchEvent([page](const TouchEvent& e) {
                    if (e.type == TouchEvent::TYPE_UP)
                        Canvas::OpenBrowser(
                            fmt::format("{}/{}?pid={}", Config::PORTAL_SITE, page, Config::PID));
                }));
    return {left, top, box.width, box.height};
}

}  // namespace

void Rodazivo::DrawPrivacyPolicy(Graphics& g, int x, int y, int anchor, int touchId) {
    constexpr int kValue = 310;
    if (resource)
        DrawLink(g, x, y, anchor, Deref(resource->seb[PRIVACY_POLICY].get()), 0, touchId, kValue,
                 "privacy.html");
}

void Rodazivo::DrawCurrencyPolicy(Graphics& g, int x, int y, int style, int anchor, int touchId) {
    constexpr int kValue = 561;
    constexpr int kLeft = Graphics::ANCHOR_LEFT | Graphics::ANCHOR_MIDDLE;
    constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;
    bool isNeeded = Config::APPLI_TYPE == Config::APPLITYPE_IPHONE && Hooks::japanese();
    if (!resource || !(isNeeded || Config::KIT_EDITOR || Config::DEBUG)) return;
    // Frames come in pairs, normal and pressed: style 0 uses 0 and 1, style 1 uses 2 and 3.
    Rect box = DrawLink(g, x, y, anchor, Deref(resource->seb[CURRENCY_POLICY].get()), style * 2,
                        touchId, kValue, "terms.html");
    int middle = box.y + box.height / 2;
    g.SetColor(0, 0, 0);
    g.PushFont(style ? 5 : 8);
    if (style) {
        g.DrawString("資金決済法に", box.x + 4, middle - 3, kLeft);
        g.DrawString("基づく表示", box.x + 4, middle + 5, kLeft);
    } else {
        g.DrawString("資金決済法に基づく表示", box.x + box.width / 2, middle + 1, kMiddle);
    }
    g.PopFont();
}

}  // namespace morvo
