/*
 * Collects coloured quads in vertices_ and sends them to the GPU in one batch, since letters and
 * rectangles use the same atlas texture. Begin comes first and selects the target, the drawing
 * methods then add quads in the order in which they cover each other, and End sends what is left.
 * A new clip or a full atlas sends the waiting quads earlier. Callers count in units; the scale is
 * applied in Quad and SetClip.
 */
#include "host/panel_painter.h"

#include <algorithm>

#include "base/text.h"

namespace morvo {

namespace {
// The texture for letters. Its first cell is white, so rectangles can be drawn in the same batch.
constexpr int cellWidth = 32, cellHeight = 16, columns = 16, rows = 64;
}  // namespace

void PanelPainter::Begin(Gpu::Texture target, int width, int height, int scale) {
    scale_ = scale;
    width_ = width / scale;
    height_ = height / scale;
    gpu_.SetTarget(target);
    // The atlas is created in the first Begin and kept with cells_, so letters stay uploaded from
    // one frame to the next.
    if (!atlas_) {
        atlas_ = gpu_.CreateTexture(cellWidth * columns, cellHeight * rows, 1);
        std::vector<uint32_t> white(cellWidth * cellHeight, 0xFFFFFFFF);
        gpu_.Upload(atlas_, 0, 0, 0, cellWidth, cellHeight, white.data());
    }
    batch_ = {};
}

void PanelPainter::Send() {
    batch_.texture = atlas_;
    // Quad adds four corners at a time, so the division leaves no rest.
    batch_.quads = uint32_t(vertices_.size() / 4);
    if (batch_.quads) gpu_.Draw(vertices_, {&batch_, 1});
    vertices_.clear();
}

void PanelPainter::End() { Send(); }

void PanelPainter::SetClip(const Rect* clip) {
    // The waiting quads belong to the old clip, so they must go out before batch_ changes.
    Send();
    batch_ = {};
    if (!clip) return;
    batch_.left = clip->x * scale_;
    batch_.top = clip->y * scale_;
    batch_.right = clip->Right() * scale_;
    batch_.bottom = clip->Bottom() * scale_;
}

void PanelPainter::Quad(float x, float y, float w, float h, float u, float v, uint32_t color,
                        bool isText) {
    // A rectangle gets no extent in the texture: its four corners all read the same white texel. A
    // letter is copied texel by texel.
    float scale = float(scale_), uw = isText ? w : 0, vh = isText ? h : 0;
    uint32_t alpha = color >> 24, premultiplied = alpha << 24;
    // Colours are multiplied by their alpha here. In 0x602C1921 alpha is 96, so the lowest byte 33
    // becomes 33 * 96 / 255 = 12.
    for (int shift = 0; shift < 24; shift += 8)
        premultiplied |= (color >> shift & 255) * alpha / 255 << shift;
    auto corner = [&](float cx, float cy, float cu, float cv) {
        vertices_.push_back({cx * scale, cy * scale, cu, cv, 0, premultiplied, 0});
    };
    corner(x, y, u, v);
    corner(x + w, y, u + uw, v);
    corner(x + w, y + h, u + uw, v + vh);
    corner(x, y + h, u, v + vh);
}

void PanelPainter::Fill(const Rect& area, uint32_t color) {
    Quad(area.x, area.y, area.width, area.height, 1, 1, color, false);
}

void PanelPainter::Sheet(const Rect& r) {
    Fill({r.x + 3, r.y + 4, r.width, r.height}, 0x602C1921);  // shadow
    // The sheet is built from the outside in, each layer covering the middle of the one before.
    // These two overlapping rectangles leave out the four corner units, which rounds the outline.
    Fill({r.x + 1, r.y, r.width - 2, r.height}, INK);
    Fill({r.x, r.y + 1, r.width, r.height - 2}, INK);
    Fill({r.x + 1, r.y + 1, r.width - 2, r.height - 2}, ROPE);
    for (int x = r.x + 2; x < r.Right() - 2; x += 4) {  // parts of the rope
        Fill({x, r.y + 2, 2, 1}, ROPE_DARK);
        Fill({x, r.Bottom() - 3, 2, 1}, ROPE_DARK);
    }
    for (int y = r.y + 2; y < r.Bottom() - 2; y += 4) {
        Fill({r.x + 2, y, 1, 2}, ROPE_DARK);
        Fill({r.Right() - 3, y, 1, 2}, ROPE_DARK);
    }
    Fill({r.x + 4, r.y + 4, r.width - 8, r.height - 8}, INK);
    Fill({r.x + 5, r.y + 5, r.width - 10, r.height - 10}, LINEN);
    Fill({r.x + 5, r.Bottom() - 7, r.width - 10, 2}, LINEN_SHADE);
}

void PanelPainter::Button(const Rect& r, std::string_view caption, bool isDefault, bool isPressed) {
    int down = isPressed ? 1 : 0;
    uint32_t face = isDefault ? SEA : STONE, light = isDefault ? SEA_LIGHT : LINEN_SHADE;
    uint32_t edge = isDefault ? SEA_DARK : 0xFF968893;
    Fill({r.x + 1, r.y, r.width - 2, r.height}, INK);
    Fill({r.x, r.y + 1, r.width, r.height - 2}, INK);
    Fill({r.x + 1, r.y + 1, r.width - 2, r.height - 2}, edge);
    // The face is two units shorter than the edge behind it. With a height of 20 the edge fills
    // rows 1 to 18 and the face rows 1 to 16, so two dark rows show below; pressed, it fills 2 to
    // 17 and one row shows on each side.
    Fill({r.x + 1, r.y + 1 + down, r.width - 2, r.height - 4}, face);
    Fill({r.x + 1, r.y + 1 + down, r.width - 2, 1}, light);
    int width = PanelTextWidth(caption, true);
    Text(r.x + (r.width - width) / 2, r.y + (r.height - panelTextSize) / 2 - 1 + down, caption,
         isDefault ? WHITE : INK, true);
}

void PanelPainter::Toast(std::string_view text) {
    std::vector<std::string_view> lines = WrapPanelText(text, std::min(width_ - 32, 280));
    int width = 0;
    for (std::string_view line : lines) width = std::max(width, PanelTextWidth(line));
    constexpr int kTop = 8;  // above windows that open at the same time
    Rect r{(width_ - width) / 2 - 8, kTop, width + 16, int(lines.size()) * panelLine + 6};
    // The colour is translucent, so these three parts must not overlap, or the common area would
    // become darker.
    Fill({r.x + 1, r.y, r.width - 2, r.height}, 0xE039212B);
    Fill({r.x, r.y + 1, 1, r.height - 2}, 0xE039212B);
    Fill({r.Right() - 1, r.y + 1, 1, r.height - 2}, 0xE039212B);
    for (size_t i = 0; i < lines.size(); i++)
        Text(r.x + 8, r.y + 3 + int(i) * panelLine, lines[i], WHITE);
}

PanelPainter::Cell PanelPainter::Find(const PixelFont& font, char32_t character,
                                      const PixelFont::Glyph& glyph) {
    // The lowest bit separates bold from regular: 'A' (65) has the keys 0x4100 and 0x4101, and
    // thus two cells.
    uint64_t key = uint64_t(character) << 8 | uint64_t(&font == &PixelFont::Get(12, true));
    auto found = cells_.find(key);
    if (found == cells_.end()) {
        // All cells are in use. Things that wait to be drawn need the old letters, so draw them
        // first.
        if (cells_.size() + 1 == columns * rows) {
            Send();
            cells_.clear();
        }
        // Cell 0 stays white, so letters are numbered from 1 and 1023 of them fit. Index 17 is at
        // column 1, row 1, which is x 32, y 16.
        int index = int(cells_.size()) + 1;
        found = cells_.emplace(key, index).first;
        // The whole cell is uploaded, with empty pixels around the letter, because it may still
        // hold an older letter. In the glyph, each row starts at a new byte and the highest bit is
        // on the left: at width 12, the pixel x 9, y 1 is bit 6 of byte 3.
        std::vector<uint32_t> pixels(cellWidth * cellHeight);
        for (int y = 0; y < std::min<int>(glyph.height, cellHeight); y++)
            for (int x = 0; x < std::min<int>(glyph.width, cellWidth); x++)
                if (glyph.rows[y * ((glyph.width + 7) / 8) + x / 8] >> (7 - x % 8) & 1)
                    pixels[y * cellWidth + x] = 0xFFFFFFFF;
        gpu_.Upload(atlas_, 0, index % columns * cellWidth, index / columns * cellHeight, cellWidth,
                    cellHeight, pixels.data());
    }
    return {found->second % columns * cellWidth, found->second / columns * cellHeight};
}

void PanelPainter::Text(int x, int y, std::string_view text, uint32_t color, bool bold) {
    const PixelFont& font = PixelFont::Get(panelTextSize, bold);
    while (!text.empty()) {
        char32_t character = NextCodePoint(text);
        // This also skips the line feed that WrapPanelText leaves at the end of a line.
        // PanelTextWidth skips the same characters, so measured and drawn widths agree.
        if (character < ' ') continue;
        const PixelFont::Glyph& glyph = font.Find(character);
        if (glyph.width) {
            Cell cell = Find(font, character, glyph);
            Quad(x + glyph.left, y + glyph.top, glyph.width, glyph.height, cell.x, cell.y, color,
                 true);
        }
        x += glyph.advance;
    }
}

int PanelTextWidth(std::string_view text, bool bold) {
    const PixelFont& font = PixelFont::Get(panelTextSize, bold);
    int width = 0;
    while (!text.empty())
        if (char32_t character = NextCodePoint(text); character >= ' ')
            width += font.Find(character).advance;
    return width;
}

// Japanese texts can break anywhere, other texts after a space.
std::vector<std::string_view> WrapPanelText(std::string_view text, int width) {
    const PixelFont& font = PixelFont::Get(panelTextSize, false);
    std::vector<std::string_view> lines;
    // `start` is where the current line begins and `blank` is the position after its last space.
    // The lines are views into the caller's text, which must outlive them, and they follow each
    // other without gaps, so TextPanel can add up their lengths to find places.
    const char *start = text.data(), *blank = nullptr;
    int used = 0, usedAtBlank = 0;
    auto cut = [&](const char* end) {
        lines.emplace_back(start, size_t(end - start));
        start = end;
        blank = nullptr;
    };
    std::string_view rest = text;
    while (!rest.empty()) {
        const char* here = rest.data();
        char32_t character = NextCodePoint(rest);
        if (character == '\n') {
            cut(rest.data());
            used = 0;
            continue;
        }
        int advance = character < ' ' ? 0 : font.Find(character).advance;
        // A line takes at least one character, however narrow the width is. A space may stick out
        // at the end instead of starting a new line.
        if (used + advance > width && here != start && character != ' ') {
            // With a width of 24 and 6 for each character, "ab cdef" is too wide at 'd'. The cut
            // goes after the space, where 18 were used, and 'c' moves to the new line with the
            // kept 24 - 18 = 6.
            if (blank && character < 0x2E80) {
                int kept = used - usedAtBlank;
                cut(blank);
                used = kept;
            } else {
                cut(here);
                used = 0;
            }
        }
        used += advance;
        if (character == ' ') {
            blank = rest.data();
            usedAtBlank = used;
        }
    }
    // The rest is added even if it is empty, so an empty text gives one line, and a text that ends
    // with a line feed has an empty last line for the caret.
    cut(text.data() + text.size());
    return lines;
}

}  // namespace morvo
