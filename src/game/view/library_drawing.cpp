/*
 * Draws small things that screens share: translucent fills, outlined or waving text, and pictures
 * repeated over a width or an area, along with the arithmetic for anchors, clipping and columns.
 * The functions keep no state of their own but work on the Graphics they are given, and some leave
 * its colour, origin, font or render mode changed. Outlines and shadows go through DrawCopies.
 * DrawRepeatSebW and DrawRepeatSeb take the first image of a Seb and pass it to the functions for
 * images, while DrawSebRepeatHorizontal draws a chosen frame.
 */
#include "game/view/library_drawing.h"

#include <algorithm>

#include "base/deref.h"
#include "base/text.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "game/view/game_view.h"
#include "game/view/windows.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"

namespace game::Lib {

using AppData::Rgb;

int32_t AddColor(int32_t color, int red, int green, int blue) {
    // Limits a channel at the top: 240 + 32 gives 255 and does not spill into the next one. There
    // is no lower limit, so the sum must not be negative.
    auto add = [&](int shift, int more) { return std::min((color >> shift & 255) + more, 255); };
    return Rgb(add(16, red), add(8, green), add(0, blue));
}

void SetAlpha(Graphics& g, int alpha) {
    alpha = std::clamp(alpha, 0, 255);
    // The new picture counts with alpha and what lies below with the rest, so 128 mixes them about
    // equally. At 0 the mode set before stays in force.
    if (alpha > 0) g.SetRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
}

void FillAlpha(Graphics& g, int32_t color, int x, int y, int w, int h, int alpha) {
    alpha = std::min(alpha, 255);
    g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    // The colour is made opaque so that the alpha argument alone decides the mix, and a plain RGB
    // value works too.
    g.FillRect(x, y, w, h, int32_t(uint32_t(color) | 0xFF000000));
    g.PopRenderMode();
}

// ---- Positions

void AddOriginY(Graphics& g, int offset) { g.SetOrigin(g.GetOriginX(), g.GetOriginY() + offset); }

void SetCenterOrigin(Graphics& g) { SetOffsetPosCenter(g, 240, 240); }

// Centres first, then lets a named edge win, with bottom over top and right over left. Without
// flags the result is the top left. A 40 x 10 box in 100 x 50 goes to (30, 20) with ANCHOR_CENTER,
// and to (30, 40) if ANCHOR_BOTTOM is added.
std::array<int, 2> GetAnchorPos(int width, int height, int offsetX, int offsetY, int areaWidth,
                                int areaHeight, int anchor) {
    int right = areaWidth - width, bottom = areaHeight - height;
    int x = anchor & (Graphics::ANCHOR_CENTER | ANCHOR_WIDTH_CENTER) ? right / 2 : 0;
    int y = anchor & (Graphics::ANCHOR_CENTER | ANCHOR_HEIGHT_CENTER) ? bottom / 2 : 0;
    if (anchor & Graphics::ANCHOR_TOP) y = 0;
    if (anchor & Graphics::ANCHOR_BOTTOM) y = bottom;
    if (anchor & Graphics::ANCHOR_LEFT) x = 0;
    if (anchor & Graphics::ANCHOR_RIGHT) x = right;
    return {x + offsetX, y + offsetY};
}

std::optional<Rect> ClipArea(const Rect& clip, const Rect& area) {
    int x = std::max(clip.x, area.x), y = std::max(clip.y, area.y);
    int w = std::min(clip.x + clip.width, area.x + area.width) - x;
    int h = std::min(clip.y + clip.height, area.y + area.height) - y;
    // Areas that merely touch have no common part.
    if (w <= 0 || h <= 0) return std::nullopt;
    return Rect{x, y, w, h};
}

std::optional<Rect> ClipArea(const Graphics& g, const Rect& area) {
    Rectangle clip = g.GetClip();
    // The clip is in scaled pixels, while the area counts from the origin before scaling. At scale
    // 200 and origin 20, a clip starting at 100 starts at 50 - 20 = 30 for the caller.
    auto unscaled = [scale = std::max(int(g.GetScale()), 1)](int pixels) {
        return pixels * 100 / scale;
    };
    return ClipArea(Rect{unscaled(clip.left) - g.GetOriginX(), unscaled(clip.top) - g.GetOriginY(),
                         unscaled(clip.Width()), unscaled(clip.Height())},
                    area);
}

std::array<int, 2> GetEvenlyDivisionArea(int left, int right, int padding, int index, int max) {
    // The gaps are taken off before dividing: 0 to 100 with padding 5 and three columns gives a
    // width of 30, so column 1 goes from 35 to 65. A remainder stays free at the right.
    int width = (right - left - padding * (max - 1)) / std::max(max, 1);
    int x = left + index * (padding + width);
    return {x, x + width};
}

// ---- Texts

void SetFontSize(Graphics& g, Font& font, int size) {
    if (size < 0) return;
    font.SetSize(size, true);
    g.SetFont(font);
}

void DrawString2(Graphics& g, std::string_view text, int x, int y, int w, int h, int anchor,
                 int lineSpace, bool bold) {
    // The string must live until Draw has returned, because the text is passed on as a view of it.
    std::string edged = bold ? fmt::format("<bo=303030>{}</bo>", text) : "";
    TextLayout::Draw(g, bold ? edged : text, x, y, w, h, g.GetColor(), lineSpace, anchor);
}

static void DrawCopies(Graphics& g, std::string_view text, float x, float y, int32_t color,
                       int anchor, std::initializer_list<std::array<int, 2>> copies) {
    // Kept so that the real text, drawn last and over the copies, has the caller's colour whatever
    // the copies did to it.
    int32_t own = g.GetColor();
    for (const auto& [dx, dy] : copies)
        g.DrawString(text, x + float(dx), y + float(dy), anchor, color);
    g.SetColor(own);
    g.DrawString(text, x, y, anchor);
}

void DrawStringBoldLite(Graphics& g, std::string_view text, float x, float y, int32_t edge,
                        int anchor) {
    DrawCopies(g, text, x, y, edge, anchor, {{0, -1}, {0, 1}, {-1, 0}, {1, 0}});
}

void DrawStringBoldFast(Graphics& g, std::string_view text, float x, float y, int32_t edge,
                        int anchor) {
    DrawCopies(g, text, x, y, edge, anchor, {{0, 1}, {1, 0}, {1, 1}});
}

void DrawStringShadow(Graphics& g, std::string_view text, float x, float y, int32_t color,
                      int anchor, int32_t shadow) {
    // A colour other than 0 remains set after the call.
    if (color != 0) g.SetColor(color);
    DrawCopies(g, text, x, y, shadow == 0 ? AppData::ColorLightGray : shadow, anchor, {{0, 1}});
}

void DrawFlowString(Graphics& g, std::string_view text, int x, int y, int frame, int32_t color,
                    int32_t edge) {
    constexpr int kCrest = 3, kPeriod = 40;
    g.SetColor(color);
    float at = float(x) - g.StringWidthF(text) / 2;
    for (int i = 0; !text.empty(); i++) {
        // Cuts off a whole code point, since a single byte would split Japanese letters.
        std::string_view letter = FirstCodePoints(text, 1);
        text.remove_prefix(letter.size());
        // Letter i is highest when the frame within the period is i + 3, and it rises and sinks
        // one pixel per frame. In frame 5 the first letters are raised by 1, 2, 3, 2, 1, and the
        // others rest.
        int raised = std::clamp(kCrest - std::abs(frame % kPeriod - kCrest - i), 0, kCrest);
        g.DrawStringBold(letter, at, y - raised, edge);
        at += g.StringWidthF(letter) + 1;
    }
}

// ---- Repeated pictures

void DrawSebLine(Graphics& g, ResourceManager& res, int x, int y, int seb, int line) {
    DrawSebLine(g, res, x, y, seb, Deref(res.seb[seb].get()).GetCurFrame(), line);
}

void DrawSebLine(Graphics& g, ResourceManager& res, int x, int y, int seb, int frame, int line) {
    res.DrawSeb(g, x, y, seb, frame, line);
}

void DrawRepeatImageW(Graphics& g, const Ref<Image>& image, int x, int y, int width, int sourceY,
                      int space, int height) {
    // The last copy is cut to fit, but gaps do not count towards the width: 80 with an image 32
    // wide and gaps of 4 draws 32, 32 and 16, ending at 88. An image without width would otherwise
    // loop forever.
    int step = Deref(image.get()).GetWidth();
    for (; width > 0 && step > 0; width -= step, x += step + space)
        g.DrawImage(image, x, y, 0, sourceY, std::min(width, step),
                    height < 0 ? image->GetHeight() : height);
}

void DrawRepeatImage(Graphics& g, const Ref<Image>& image, int x, int y, int width, int height) {
    int step = Deref(image.get()).GetHeight();
    // Rows are not cut: a height of 50 with an image 20 high covers 60.
    for (; height > 0 && step > 0; height -= step, y += step)
        DrawRepeatImageW(g, image, x, y, width, 0, 0);
}

static Ref<Image> FirstImage(const Seb& seb) {
    auto piece = seb.GetSprite(0, 0);
    // This is the whole texture, not the part that the piece shows, so the repeated picture should
    // fill its texture.
    return piece && piece->texId >= 0 ? Deref(seb.GetManager()).GetImage(piece->texId) : nullptr;
}

void DrawRepeatSebW(Graphics& g, const Seb& seb, int x, int y, int width, int sourceY, int anchor,
                    int space) {
    // With this flag y is the lower edge. Other anchors have no effect here.
    if (anchor & Graphics::ANCHOR_BOTTOM) y -= seb.GetSprite(0, 0).value_or(Sprite{}).h;
    DrawRepeatImageW(g, FirstImage(seb), x, y, width, sourceY, space);
}

void DrawRepeatSeb(Graphics& g, const Seb& seb, int x, int y, int width, int height) {
    DrawRepeatImage(g, FirstImage(seb), x, y, width, height);
}

void DrawSebRepeatHorizontal(Graphics& g, ResourceManager& res, int x, int y, int seb, int frame,
                             int right, int anchor, int space) {
    // Here the end is a position, not a width, and copies stay whole: from 0 to 100 with a frame
    // 30 wide, four are drawn and reach 120. A missing frame has width 0 and draws nothing.
    int step = Deref(res.seb[seb].get()).GetSprite(frame, 0).value_or(Sprite{}).w;
    for (int rest = right - x; rest > 0 && step > 0; rest -= step, x += step + space)
        res.DrawSebAnchor(g, x, y, seb, frame, anchor);
}

}  // namespace game::Lib
