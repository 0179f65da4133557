// Drawing of the view's own parts: arrows, scroll bars, and the frame around something marked.
#include <algorithm>

#include "base/numbers.h"
#include "game/common/colors.h"
#include "game/view/game_view_parts.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "io/jar_inflater.h"

namespace game {

using AppData::Rgb;

namespace {

// The pictures were designed in units of three quarters of a game pixel.
constexpr float kUnit = 0.75f;
// The position in this list is the `sheet` number used in TEXTURES.
constexpr struct {
    const char* file;
    int width;  // of the layout; a larger file has the same with more detail
} SHEETS[] = {{"buttoneffect.png", 128}, {"notes.png", 63}, {"touch_effect.png", 80}};
// The TEX_ constants are indexes into this table, so its order must match theirs. `dx` and `dy`
// lead from the drawing point to the picture's corner, the rest is the part of the sheet. All are
// in layout units.
constexpr struct {
    int sheet, dx, dy, u, v, w, h;
} TEXTURES[] = {
    {0, -5, -8, 0, 57, 15, 20},    {0, -4, -8, 15, 57, 15, 20},   {0, -9, -12, 31, 57, 20, 26},
    {0, -6, -12, 52, 57, 20, 26},  {0, -11, -11, 1, 85, 22, 21},  {0, -11, -11, 24, 85, 22, 21},
    {0, -14, -14, 47, 85, 28, 28}, {0, -14, -14, 76, 85, 28, 28}, {0, 0, 0, 70, 1, 7, 26},
    {0, 0, 0, 78, 1, 8, 26},       {0, 0, 0, 87, 1, 7, 26},       {0, -2, -13, 73, 57, 9, 23},
    {1, 0, 0, 0, 0, 63, 22},       {2, 0, 0, 0, 0, 80, 80},
};

// The array is created on first use and is shared by loading and drawing. Its entries are empty
// until Load() fills them.
std::array<Ref<Image>, std::size(SHEETS)>& Sheets() {
    static std::array<Ref<Image>, std::size(SHEETS)> sheets;
    return sheets;
}

constexpr int32_t kHighlight = Rgb(239, 154, 22);

}  // namespace

// A file that gives no data leaves its entry alone. DrawScaledImage() then skips the pictures of
// that sheet.
void GameView::Load(const JarInflater& archive) {
    for (size_t i = 0; i < std::size(SHEETS); i++)
        if (auto data = archive.GetData(SHEETS[i].file))
            Sheets()[i] = Image::Create(std::move(*data));
}

// Returns offset and size in game pixels: an offset of -5 becomes -3.75, a height of 20 becomes
// 15.
std::array<float, 4> GetImageRect(int texture) {
    const auto& t = TEXTURES[texture];
    return {float(t.dx) * kUnit, float(t.dy) * kUnit, float(t.w) * kUnit, float(t.h) * kUnit};
}

void GameView::DrawImage(Graphics& g, float x, float y, int texture) {
    auto [dx, dy, w, h] = GetImageRect(texture);
    DrawScaledImage(g, x, y, w, h, texture);
}

// `w` and `h` are already in game pixels and replace the picture's own size. The picture's offset
// is still added to x and y, so callers pass the drawing point and not the corner.
void GameView::DrawScaledImage(Graphics& g, float x, float y, float w, float h, int texture) {
    const auto& t = TEXTURES[texture];
    const Ref<Image>& image = Sheets()[t.sheet];
    if (!image) return;
    // Converts layout units to pixels of the loaded file. A file 256 wide for a layout of 128
    // gives 2, so u = 15 is read from pixel 30.
    float finer = float(image->GetWidth()) / float(SHEETS[t.sheet].width);
    auto source = [&](int v) { return int(finer * float(v) + 0.5f); };
    g.DrawScaledImage(image, x + kUnit * float(t.dx), y + kUnit * float(t.dy), w, h, source(t.u),
                      source(t.v), source(t.w), source(t.h));
}

// `area` goes both ways: it says where to draw, and the track bar and the scroll bars replace it
// with the part that can be touched.
void GameView::DrawWidget(Graphics& g, int id, Area& area, int value, TouchOption& option) {
    float cx = float(area.x) + float(area.w) / 2, cy = float(area.y) + float(area.h) / 2;
    switch (id) {
        case ID_VSCROLLBAR3:
            // Nothing is drawn for this one, it only passes on the margin flag.
            addScrollMargin_ = option.Check(TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN);
            break;
        case ID_VSCROLLBAR:
        case ID_VSCROLLBAR2:
        case ID_VSCROLLBAR4:
            DrawScrollBarWidget(g, id, area, value, option);
            break;
        case ID_TRACKBAR: {
            int y = area.y + (area.h - 4) / 2;
            int32_t groove = Rgb(30, 30, 30);
            // The two rectangles overlap and leave out the corner pixels, so the groove looks
            // rounded.
            g.FillRect(area.x + 1, y, area.w - 2, 4, groove);
            g.FillRect(area.x, y + 1, area.w, 2, groove);
            // The distance between two positions of the knob: 5 cells on a width of 102 are 25
            // pixels apart. The lower limit avoids a division by zero for a single cell.
            int step = (area.w - 2) / std::max(option.dragCell[4] - 1, 1);
            int knob = area.x + step * Get(value);
            DrawImage(g, knob, y + 2, TEX_TRACK_BAR);
            // Only a strip of 32 pixels around the knob can be touched, not the whole bar.
            area = {knob - 15, area.y, 32, area.h};
            break;
        }
        case ID_PLUS:
            DrawImage(g, area.x + 15, cy, CheckTouch(id, value) ? TEX_PLUS_L : TEX_PLUS);
            break;
        case ID_MINUS:
            DrawImage(g, area.x + area.w - 15, cy, CheckTouch(id, value) ? TEX_MINUS_L : TEX_MINUS);
            break;
        case ID_PLUS2:
            DrawImage(g, cx, cy, CheckFirstTouch(id, value) ? TEX_PLUS_L : TEX_PLUS);
            break;
        case ID_MINUS2:
            DrawImage(g, cx, cy, CheckFirstTouch(id, value) ? TEX_MINUS_L : TEX_MINUS);
            break;
        default:
            break;
    }
}

// The option's values: the number of rows, the number of visible rows, and the value that stores
// the selection.
void GameView::DrawScrollBarWidget(Graphics& g, int id, Area& area, int value,
                                   TouchOption& option) {
    int count = option.args[0], visible = option.args[1];
    // A list that fits completely cannot be dragged. This also keeps `count - visible` above 0 for
    // the division below.
    bool dragging = CheckFirstTouch(id, value) && visible < count;
    if (dragging) ClearMarker();
    addScrollMargin_ = option.Check(TouchOption::FLAG_SCROLL_BAR_ADD_MARGIN);
    // The last row is passed, not the number of rows. DrawVerticalScroll() adds the 1 again.
    auto thumb = DrawVerticalScroll(g, area.x, area.y, area.w, area.h, Get(value), count - 1,
                                    visible, dragging, id == ID_VSCROLLBAR ? 0 : 1);
    if (!thumb) return;
    // At rest only the thumb can be grabbed.
    if (!dragging) {
        area = {area.x, thumb->top, 5, thumb->length};
        return;
    }
    option.flag |= TouchOption::FLAG_MAX_PRIORITY | TouchOption::FLAG_CANCEL_SCREEN_LIMIT;
    // With one visible row the bar is divided into one cell per row, and OnTouchVScrollBar() takes
    // the cell as the row. The cells include the origin of the graphics.
    if (visible == 1) {
        option.dragCell = {
            area.x + g.GetOriginX(), area.y + g.GetOriginY(), area.w, area.h, 0, count};
    } else {
        // Pixels of dragging per row: a bar of 100 with a thumb of 20, 25 rows and 5 visible ones
        // gives 80 / 20 = 4.
        float step = float(area.h - thumb->length) / float(count - visible);
        option.dragGridH = step > 0 ? step : 1;
    }
    area = {area.x - 30, -1000, 125, 2000};  // the finger can leave the bar while it drags
}

// Returns where the thumb was drawn, or nothing if there is no room for it. The track is drawn in
// either case.
std::optional<GameView::Thumb> GameView::DrawVerticalScroll(Graphics& g, int x, int y, int w, int h,
                                                            int value, int maximum, int largeChange,
                                                            bool touch, int type) {
    auto fill = [&](int fx, int fy, int fw, int fh, int32_t color) {
        g.FillRect(fx, fy, fw, fh, color);
    };
    auto outline = [&](int fx, int fy, int fw, int fh, int32_t color) {
        g.DrawRect2(fx, fy, fw, fh, color);
    };
    int inner = h, left = x;
    if (type == 1) {
        int32_t line = Rgb(202, 150, 66);
        fill(x, y - 1, w + 2, h + 2, Rgb(168, 95, 80));
        fill(x + w / 2, y, 1, h - 2, line);
        fill(x, y, w, 1, line);
        fill(x, y + h - 3, w, 1, line);
    } else {
        outline(x + 1, y, w, h - 2, Rgb(227, 227, 227));
        fill(x + 2, y + 1, w - 2, h - 4, Rgb(0, 0, 0));
        inner = h - 2, left = x + 1;
    }
    // The total is never below the visible rows, so a short list gets a thumb along the whole
    // track. It is also at least 1, because it is a divisor.
    int total = std::max(std::max(maximum, largeChange - 1) + 1, 1);
    int top = value * inner / total;
    // The length is cut so that the thumb ends inside the track: a full thumb on a track of 100
    // gets 99.
    int length = std::min(largeChange * inner / total, inner - top - 1);
    if (length < 1) return std::nullopt;
    int32_t rim = type == 0 ? Rgb(17, 144, 37) : touch ? Rgb(240, 130, 0) : Rgb(255, 178, 16);
    outline(left + 1, y + top + 1, w - 2, length - 1, rim);
    // A second outline one pixel further inside makes the rim two pixels thick.
    outline(left + 2, y + top + 2, w - 4, length - 3, type == 0 ? Rgb(0, 235, 48) : rim);
    return Thumb{y + top, length};
}

void GameView::DrawDecorations(Graphics& g, const Area& area, const Area& glowing, int id,
                               int value, const TouchOption& option) {
    // Marks are only collected here and drawn later by DrawMarkers(). The scale is stored with
    // them because it can differ by then.
    if (option.Check(TouchOption::FLAG_MARKER) && CheckMarker(id, value) && !IsTouch())
        markers_.push_back({area.x, area.y, area.w, area.h, g.GetScale()});
    auto glow = [&](int32_t color, int source, int destination) {
        g.PushRenderMode(Graphics::OP_ADD, source, destination);
        g.FillRect(glowing.x, glowing.y, glowing.w, glowing.h, color);
        g.PopRenderMode();
    };
    // A region with a value glows only while that value is not the current one. Regions without a
    // value glow all the time.
    if (option.Check(TouchOption::FLAG_TOUCH_F_RECT) &&
        (value == 0 || Get(value) != TouchNumberOf(value))) {
        // The glow swells and fades once in 45 frames. The two strengths add up to 255.
        int s = ToInt(FastMath::Sin(loopFrame_ % 45 * 4) * 96);
        glow(kHighlight, s, 255 - s);
    }
    if (option.Check(TouchOption::FLAG_TOUCH_RECT)) {
        // The frame jumps inwards and back by one pixel, every 12 frames.
        int i = loopFrame_ / 12 % 2;
        g.DrawRect(area.x + i, area.y + i, area.w - 2 * i, area.h - 2 * i, kHighlight);
    }
    if (option.Check(TouchOption::FLAG_TOUCH_LIGHT) && CheckTouch(id, value))
        glow(Graphics::WHITE, 64, 255);
}

void GameView::DrawMarkers(Graphics& g) {
    float scale = g.GetScale();
    g.PushOrigin(0, 0, false);
    // Taking the list also empties it, so each mark is drawn once and must be collected again for
    // the next picture.
    for (Paint p : std::exchange(markers_, {})) {
        g.Scale(p.scale);
        int slow = 2;
        // Larger areas get the mark a little inside their edge, with a slower animation: 40 x 40
        // becomes 32 x 34.
        if (p.w > 30 && p.h > 30) p.x += 4, p.y += 3, p.w -= 8, p.h -= 6, slow = 3;
        // `t` runs from 0 to 5 and stays for `slow` frames each. The strength falls from 255 at 0
        // to 96 at 5.
        int t = markComponentFrame_ / slow % 6, strength = 255 - t * 32 + t / 5;
        g.PushRenderMode(Graphics::OP_ADD, strength, 255 - strength);
        // The first pass draws the resting frame, the second one a frame that has grown by `t` on
        // each side.
        for (int grown : {0, t}) {
            auto x = float(p.x - grown), y = float(p.y - 3 - grown);
            auto w = float(p.w), h = float(p.h + 6 + 2 * grown);
            DrawScaledImage(g, x - 3, y, 5, h, TEX_MARKER_LEFT);
            // Only the middle piece is stretched. It reaches from x + 2, where the left piece
            // ends, to the start of the right piece.
            DrawScaledImage(g, x + 2, y, w - 4 + float(2 * grown), h, TEX_MARKER_CENTER);
            DrawScaledImage(g, x + w - 2 + float(2 * grown), y, 5, h, TEX_MARKER_RIGHT);
            // At 0 both frames would cover each other, and adding the colors twice would make them
            // too bright.
            if (t == 0) break;
        }
        g.PopRenderMode();
    }
    g.Scale(scale);
    g.PopOrigin();
}

}  // namespace game
