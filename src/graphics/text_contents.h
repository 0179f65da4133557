#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace morvo {

class Graphics;

// A text with its colour, size and style.
struct TextContents {
    enum Styles { Plain, Bold, Shadow };

    TextContents() = default;
    TextContents(std::string_view text) : Text(text) {}
    TextContents(std::string_view text, int32_t color, int size = 12)
        : Text(text), Color(color), FontSize(size) {}
    TextContents(std::string_view text, int32_t color, Styles style, int32_t color2 = 0,
                 int size = 12)
        : Text(text),
          Color(color),
          Color2(color2 ? color2 : int32_t(0xFF000000)),
          FontSize(size),
          Style(style) {}

    void Draw(Graphics& g, float x, float y, int anchor) const;

    std::string Text;
    int32_t Color = int32_t(0xFF000000), Color2 = int32_t(0xFF000000);  // Color2: of the outline
    int FontSize = 12;
    int WidthMax = 0;  // letters get smaller to fit it
    Styles Style = Plain;
};

}  // namespace morvo
