/*
 * Numbers become rows of sprites here: each code point is looked up as a frame, and the drawing
 * then steps right by the width of a digit. Measuring and drawing follow the same rules, because
 * the measured width places the anchor; a change to the step in one must be made in the other. The
 * variants with a header, badge or timer arrange a picture around that row.
 */
#include "game/view/number_image.h"

#include <algorithm>

#include "base/coordinate.h"
#include "base/text.h"
#include "game/view/library_texts.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"

namespace game {

namespace {

constexpr int kMinus = 15, kComma = 11;  // frames

struct Glyph {
    char32_t character;
    int frame, dx = 0, dy = 0, extra = 0;  // `extra` wider than a digit
};
// Offsets and extra widths are at scale 100. The point borrows the comma's picture, yet it takes
// up a digit's width, since the later checks compare the character and not the frame.
constexpr Glyph kGlyphs[] = {
    {'-', kMinus},
    {'+', 14},
    {'%', 23, 0, 0, 2},
    {'.', kComma, 5, 5},
    {'/', 16},
    {':', 10},
    {'G', 17, 1},
    {'x', 10, 1, 0, 1},
    {U'×', 10, 1, 0, 1},
    {'~', 27, 1},
    {U'～', 27, 1},
    {U'万', 12},
    {U'円', 17},
    {U'人', 20, 1, 0, 1},
    {U'位', 22, 1, 0, 2},
    {U'倍', 26},
    {U'億', 25, 1, 0, 1},
    {U'点', 24},
    {',', kComma},
};

Glyph GlyphOf(char32_t c) {
    if (c >= '0' && c <= '9') return {c, int(c - '0')};
    for (const Glyph& glyph : kGlyphs)
        if (glyph.character == c) return glyph;
    return {c, -1};
}

// Frame 0 sets the size for all characters of the set. `seb` has to be a valid index, as it isn't
// checked.
Sprite Digit(const ResourceManager& res, int seb) {
    return Deref(res.seb[seb].get()).GetSprite(0, 0).value_or(Sprite{});
}

}  // namespace

// With digits 8 wide, scale 100 and padding 1, "1,234" gives −1 + 4 × 9 = 35: the padding stands
// only between glyphs and the comma adds nothing.
int GetNumImageWidth(const ResourceManager& res, std::string_view text, int seb, int scale,
                     int padding) {
    int digit = Digit(res, seb).w * scale / 100 + padding;
    int width = -padding;
    while (!text.empty()) {
        Glyph glyph = GlyphOf(NextCodePoint(text));
        if (glyph.frame >= 0 && glyph.character != ',') width += digit + glyph.extra * scale / 100;
    }
    return std::max(width, 0);
}

int GetNumImageHeight(const ResourceManager& res, int seb, int scale) {
    return Digit(res, seb).h * scale / 100;
}

int DrawNumImage(Graphics& g, ResourceManager& res, std::string_view text, int seb, int x, int y,
                 const NumberOption& o) {
    // Cut before measuring, or the anchor would allow for a minus that isn't drawn.
    if (!o.sign && text.starts_with('-')) text.remove_prefix(1);
    int digit = Digit(res, seb).w * o.scale / 100 + o.padding;
    int width = GetNumImageWidth(res, text, seb, o.scale, o.padding);
    const auto [left, top] =
        Graphics::GetAnchorPosition(x, y, width, GetNumImageHeight(res, seb, o.scale), o.anchor);
    int at = left;
    for (std::string_view rest = text; !rest.empty();) {
        Glyph glyph = GlyphOf(NextCodePoint(rest));
        if (glyph.frame < 0) continue;
        bool comma = glyph.character == ',';  // it stands between two digits and has no width
        DrawSprite(g, res, seb, at + (comma ? -3 : glyph.dx) * o.scale / 100,
                   top + (comma ? 2 : glyph.dy) * o.scale / 100,
                   {.frame = glyph.frame, .layer = 0, .scale = o.scale});
        if (!comma) at += digit + glyph.extra * o.scale / 100;
    }
    g.NoteText(text, left, top, width, GetNumImageHeight(res, seb, o.scale));
    return width;
}

int DrawNumImage(Graphics& g, std::string_view text, int seb, int x, int y,
                 const NumberOption& option) {
    return DrawNumImage(g, Sprites(), text, seb, x, y, option);
}

int DrawNumImage(Graphics& g, int64_t value, int seb, int x, int y, const NumberOption& option) {
    return DrawNumImage(g, Sprites(), std::to_string(value), seb, x, y, option);
}

// The anchor applies to picture and number together, with the height of the number alone.
// `padding` widens only the gap after the picture: if that is 12 wide and the padding 2, the
// number starts 15 pixels from the left edge.
int DrawNumImageWithHeader(Graphics& g, int headerSeb, int headerFrame, int64_t value, int seb,
                           int x, int y, int anchor, int scale, int headerOffsetY, int padding) {
    ResourceManager& com = Sprites();
    std::string text = std::to_string(value);
    int header = GetSpriteRect(com, headerSeb, headerFrame).width;
    int total = header + padding + 1 + GetNumImageWidth(com, text, seb, scale);
    const auto [left, top] =
        Graphics::GetAnchorPosition(x, y, total, GetNumImageHeight(com, seb, scale), anchor);
    DrawSprite(g, com, headerSeb, left, top + headerOffsetY, {.frame = headerFrame});
    DrawNumImage(g, com, text, seb, left + header + padding + 1, top,
                 {.scale = scale, .sign = false});
    return total;
}

static void DrawBadge(Graphics& g, morvo::Pos at, int seb, int frame, morvo::Pos numberAt,
                      int digits, int number, int scale) {
    DrawSprite(g, Sprites(), seb, at.x, at.y, {.frame = frame, .scale = scale, .anchor = kMiddle});
    DrawNumImage(g, number, digits, numberAt.x, numberAt.y,
                 {.anchor = kMiddle, .scale = scale, .sign = false});
}

void DrawNumberCircle(Graphics& g, int x, int y, int number, int color, int scale) {
    int left = 2 * GetFig(number) - 3;  // else the last digit would stand on the edge
    DrawBadge(g, {x, y}, RESCOM_SEB_BADGE, color, {x - left * scale / 100, y}, RESCOM_SEB_NUM_BLUE,
              number, scale);
}

void DrawNumberCircleMini(Graphics& g, int x, int y, int number, int scale) {
    constexpr int kFrames = 3;  // as wide as one, two or three digits
    // GetFig is at least 1, so the frame runs from 0 to 2 and longer numbers share the widest one;
    // the number shifts by +1, 0 or −1 to match.
    int frame = std::min(GetFig(number), kFrames) - 1;
    DrawBadge(g, {x, y}, RESCOM_SEB_BADGE_MINI, frame, {x + 1 - frame, y - 1}, RESCOM_SEB_NUM_S_01,
              number, scale);
}

void DrawTimer(Graphics& g, int x, int y, int64_t seconds) {
    constexpr int kHalf = 6;  // of the board
    DrawSprite(g, Sprites(AppData::RSRES_GAME), RESGAME_SEB_TIME_FRAME, x, y + kHalf);
    DrawNumImage(g, Lib::TimeToString(seconds), RESCOM_SEB_NUM_S_02, x, y, {.anchor = kMiddle});
}

// Zero counts as one digit and a minus sign isn't counted: −305 goes to −30, −3 and 0, which makes
// three.
int GetFig(int64_t value) {
    int digits = 1;
    while (value /= 10) digits++;
    return digits;
}

// Digit 2 of 345 divides once and returns 4. Places beyond the number give 0, and a negative value
// gives a negative digit or 0.
int GetFigNumber(int64_t value, int digit) {
    while (--digit > 0) value /= 10;
    return int(value % 10);
}

}  // namespace game
