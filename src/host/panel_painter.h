#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "base/rect.h"
#include "host/gpu.h"
#include "host/pixel_font.h"

namespace morvo {

// Draws rectangles and lines of text for the panels of the host. A unit is `scale` screen pixels,
// as in the game.
class PanelPainter {
  public:
    enum Color : uint32_t {  // r g b a from the lowest byte on
        INK = 0xFF39212B,
        LINEN = 0xFFDAEDF3,
        LINEN_SHADE = 0xFFC4D5DD,
        STONE = 0xFFADB2BD,
        WHITE = 0xFFF4FDFF,
        SEA = 0xFF997A2F,
        SEA_LIGHT = 0xFFADA846,
        SEA_DARK = 0xFF7A4D26,
        ROPE = 0xFF609DCF,
        ROPE_DARK = 0xFF486FA8,
        VEIL = 0x902C1921,
    };

    explicit PanelPainter(Gpu& gpu) : gpu_(gpu) {}

    void Begin(Gpu::Texture target, int width, int height, int scale);
    void Fill(const Rect& area, uint32_t color);
    void Sheet(const Rect& area);  // a sheet with a border of rope
    void Button(const Rect& area, std::string_view caption, bool isDefault, bool isPressed);
    void Text(int x, int y, std::string_view text, uint32_t color, bool bold = false);
    void Toast(std::string_view text);  // a note at the upper edge
    void SetClip(const Rect* clip);     // null: none
    void End();

    int Width() const { return width_; }
    int Height() const { return height_; }
    int Scale() const { return scale_; }

  private:
    struct Cell {
        int x, y;
    };
    Cell Find(const PixelFont& font, char32_t character, const PixelFont::Glyph& glyph);
    void Quad(float x, float y, float w, float h, float u, float v, uint32_t color, bool isText);
    void Send();

    Gpu& gpu_;
    int width_ = 0, height_ = 0, scale_ = 1;
    Gpu::Texture atlas_ = 0;
    std::unordered_map<uint64_t, int> cells_;
    std::vector<Gpu::Vertex> vertices_;
    Gpu::Batch batch_;
};

inline constexpr int panelTextSize = 12, panelLine = 16;
int PanelTextWidth(std::string_view text, bool bold = false);
// Breaks a text into lines that fit into the width. Each line includes its line feed.
std::vector<std::string_view> WrapPanelText(std::string_view text, int width);

}  // namespace morvo
