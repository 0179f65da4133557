/*
 * Draws the common parts of screens: window frames with their titles, filters, gauges, labels and
 * stretched bars. DrawWindow centres the window through SetOffsetPosCenter and leaves the origin
 * there, so whatever the caller draws next is relative to the window. The other functions draw at
 * the current origin, except DrawScreenFilter, which sets its own and restores the old one.
 * Colours, fonts and render modes that are changed for part of a drawing are put back, apart from
 * the white that DrawWindow sets for its title.
 */
#include "game/view/windows.h"

#include <algorithm>

#include "app/form_manager_base.h"
#include "base/deref.h"
#include "base/text.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "game/common/window_types.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "language/language.h"

namespace game {

using namespace AppData;

namespace {

void Fill(Graphics& g, int x, int y, int w, int h, int32_t color) {
    // Callers may pass an empty size, as DrawGauge does for a ratio of 0.
    if (w > 0 && h > 0) g.FillRect(x, y, w, h, color);
}

void Outline(Graphics& g, int x, int y, int w, int h, int32_t color) {
    g.DrawRect2(x, y, w, h, color);
}

// As high as the view: the upper half of the picture, then the lower half.
void DrawSheet(Graphics& g) {
    auto [width, length] = WINDOW_SIZES[WINDOW_FULL];
    int height = GameView::GetInstance().GetGameHeight(), half = height / 2;
    // The lower half is moved so that the picture ends where the view ends. With a view of 400 and
    // a picture of 480 it is drawn at -80: rows 0 to 199 and 280 to 479 are seen, and the middle
    // is left out.
    for (auto [from, to, y] : {std::array{0, half, 0}, std::array{half, height, height - length}}) {
        g.ClipRect(0, from, width, to - from, true);
        Sprites(RSRES_COM2).DrawSeb(g, 0, y, WINDOW_SEBS[WINDOW_FULL]);
        g.PopClip();
    }
}

}  // namespace

std::array<int, 2> SetOffsetPosCenter(Graphics& g, int width, int height, int offsetY) {
    const GameView& view = GameView::GetInstance();
    int x = (view.GetGameWidth() - width) / 2, y = (view.GetGameHeight() - height) / 2 + offsetY;
    g.SetOrigin(x, y);
    return {x, y};
}

std::string Shorten(const Font& font, const std::string& text, int width) {
    std::string shown = text;
    // Each round cuts the original text again, so there is only one "…" and no space before it. A
    // text that fits is returned as it is. The loop ends at one letter, even if that is still too
    // wide.
    for (int letters = CountCodePoints(text) - 1; letters > 0 && font.PlainWidth(shown) > width;
         letters--)
        shown = std::string(Trim(FirstCodePoints(text, letters))) + "…";
    return shown;
}

std::string NameInTitle(const std::string& name, const std::string& rest, int width) {
    Font font(8);  // as in DrawWindow
    // The rest is never cut. If it takes the whole width, the name still keeps its first letter.
    return Shorten(font, name, width - int(font.PlainWidth(rest))) + rest;
}

void DrawWindow(Graphics& g, WindowType type, std::string_view title, int offsetY, int alpha,
                int flags) {
    const auto& [width, height] = WINDOW_SIZES[type];
    // Without the effect, both offsetY and alpha are ignored.
    bool still = flags & WINDOW_FLAG_NO_EFFECT, full = type == WINDOW_FULL;
    int top = still ? 0 : offsetY;
    int frame = type == WINDOW_NONE ? WINDOW_SIZES[WINDOW_BASE][0] : width;  // the same picture
    auto [x, y] = SetOffsetPosCenter(g, frame, height, top);
    // The sheet of a full window covers the height of the view, so its centred y is not used.
    // Other windows never start above 30.
    if (full)
        g.SetOrigin(x, top);
    else if (y < 30)
        g.SetOrigin(x, 30);  // the title does not move

    bool fades = !still && alpha < 255;
    if (fades) g.PushRenderMode(Graphics::OP_ADD, alpha, 255 - alpha);
    full ? DrawSheet(g) : Sprites(RSRES_COM2).DrawSeb(g, 0, 0, WINDOW_SEBS[type]);
    constexpr int kArrows = 36, kArrowsAndCross = 72;
    bool hasCross = !full && flags & WINDOW_FLAG_CANCEL_BUTTON;
    // Measured in the caller's font: a window 240 wide has room for 204, or 168 beside a cross. A
    // longer title gets the small font first and is cut only if it is too wide in that as well.
    bool isLong = g.StringWidth(title) > width - (hasCross ? kArrowsAndCross : kArrows);
    // The title is only a view of this string, so it has to live until the title is drawn.
    std::string shortened;
    if (isLong) {
        g.PushFont(8);
        int room = width - (full ? 44 : hasCross ? kArrowsAndCross : 60);
        title = shortened = Shorten(g.GetFont(), Language::LT(title), room);
    }
    g.SetColor(DEF_COLOR_WHITE);
    // A title in the small font stands 2 pixels lower.
    g.DrawStringBold(title, float(width) / 2, (full ? 57 : 8) + 2 * isLong, Rgb(81, 45, 27),
                     Graphics::ANCHOR_CENTER);
    if (isLong) g.PopFont();
    // Its margins do not cover the arrow beside it, and the tabs and rows below it.
    if (flags & WINDOW_FLAG_CANCEL_BUTTON)
        DrawTouchButton(
            g, Sprites(), RESCOM_SEB_CLOSE, width - 24, 2,
            {.kind = ID_KEYCLICK,
             .value = VALUE_KEY | KEYID_SOFT2,
             .touch = TouchOption::Create(TouchOption::FLAG_MAX_PRIORITY).Margin(0, 20, 20, 0)});
    if (fades) g.PopRenderMode();
}

void DrawScreenFilter(Graphics& g, int32_t color, int alpha) {
    const GameView& view = GameView::GetInstance();
    g.PushOrigin(0, 0, false);
    // At 255 nothing of the background would remain, so the colour simply replaces it.
    g.PushRenderMode(alpha == 255 ? Graphics::OP_REPL : Graphics::OP_ADD, alpha, 255 - alpha);
    Fill(g, 0, 0, view.GetGameWidth() + 1, view.GetGameHeight() + 1, color);
    g.PopRenderMode();
    g.PopOrigin();
}

void DrawGauge(Graphics& g, int x, int y, int width, int height, int ratio, int32_t light,
               int32_t dark, bool border) {
    constexpr int32_t kBorder = Rgb(60, 60, 60), kEmpty = Rgb(43, 15, 9);
    if (border) {
        Outline(g, x, y, width, height, kBorder);
        // The border takes one pixel on each side, and the ratio then refers to the width inside.
        x++, y++, width -= 2, height -= 2;
    }
    Fill(g, x, y, width, height, kEmpty);
    // Two rows of pixels for any height. Only an empty gauge looks empty.
    int length = ratio > 0 ? std::clamp(width * ratio / 100, 1, width) : 0;
    // With 48 pixels inside, a ratio of 1 gives 0 and is raised to 1, and a ratio of 150 gives 72
    // and is cut to 48.
    Fill(g, x, y, length, 1, light);
    Fill(g, x, y + 1, length, 1, dark);
}

// ---- Labels

std::array<int, 4> DrawCommand(Graphics& g, std::string_view text, int x, int y, int anchor,
                               bool active, const FormBase* form, int margin) {
    int width = g.StringWidth(text), height = g.GetFont().GetHeight();
    auto [left, top] = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    std::array<int, 4> area{left - margin, top - 1, width + 2 * margin, height + 2};
    int32_t color = g.GetColor();
    // Gray marks a disabled command. It stays gray on the highlight, and the caller's colour is
    // restored at the end.
    bool disabled = color == Graphics::GRAY;
    if (active && form == FormManagerBase::GetInstance()->GetTopForm()) {
        Fill(g, area[0], area[1], area[2], area[3], COLOR_COMMAND_BG);
        if (!disabled) g.SetColor(COLOR_COMMAND_TEXT);
    }
    g.DrawString(text, left, top);
    g.SetColor(color);
    return area;
}

void DrawCursorRect(Graphics& g, int x, int y, int width, int height, int frame) {
    // The frame jumps outwards by one pixel every 10 frames and back after 10 more. It consists of
    // four nested outlines, the first and last in the outer colour.
    int b = frame / 10 % 2, outer = Rgb(200, 255, 195), inner = Rgb(93, 255, 143);
    for (int i = 0; i <= 3; i++)
        Outline(g, x - b - i, y - b - i, width + 2 * (b + i), height + 2 * (b + i),
                i == 0 || i == 3 ? outer : inner);
}

void DrawBand(Graphics& g, ResourceManager& res, int seb, int x, int y) {
    // With a width of 0 the loop would never reach its end.
    int width = std::max(GetSpriteRect(res, seb).width, 1);
    for (int end = x + GameView::GetInstance().GetGameWidth(); x < end; x += width)
        DrawSprite(g, res, seb, x, y, {.frame = 0});
}

void DrawWide(Graphics& g, ResourceManager& res, int seb, int x, int y, int width, int anchor) {
    const Seb& frames = Deref(res.seb[seb].get());
    auto piece = [&](int i) { return frames.GetSprite(i, 0).value_or(Sprite{}); };
    Sprite left = piece(0), middle = piece(1), right = piece(2);
    // Both ends are drawn in full, so the bar can be wider than requested.
    int total = std::max(width, left.w + right.w);
    int at = Graphics::GetAnchorPosition(x, y, total, 0, anchor & 7).first;
    auto draw = [&](const Sprite& s, int w) {
        g.DrawImage(res.GetImage(s.texId), at + s.transX, y + s.transY, s.u, s.v, w, s.h);
        at += w;
    };
    draw(left, left.w);
    // The last middle piece is cut to fit: a width of 100 with ends of 10 and a middle of 32 takes
    // 32, 32 and 16. An empty middle would never use up the rest.
    for (int rest = width - left.w - right.w; rest > 0 && middle.w > 0; rest -= middle.w)
        draw(middle, std::min(rest, middle.w));
    draw(right, right.w);
}

int GetRatio(int64_t now, int64_t max, int range) {
    // The product is computed in 64 bits, and the result is rounded down and limited to the range:
    // 50 of 200 gives 25, 1 of 200 gives 0 and 300 of 200 gives 100.
    return now <= 0 || max <= 0 ? 0 : int(std::min<int64_t>(now * range / max, range));
}

}  // namespace game
