#pragma once
#include <string>
#include <utility>

#include "app/touch.h"
#include "game/view/icons.h"
#include "game/view/number_image.h"
#include "graphics/graphics.h"

namespace game {

// Like DrawNumImage, but with all options as parameters. A minus sign is left out. Returns the
// drawn width.
inline int DrawNum(Graphics& g, ResourceManager& res, std::string_view value, int x, int y, int seb,
                   int anchor = kTopLeft, int padding = 0, int scale = 100) {
    return DrawNumImage(g, res, value, seb, x, y,
                        {.anchor = anchor, .scale = scale, .padding = padding, .sign = false});
}
inline int DrawNum(Graphics& g, ResourceManager& res, int64_t value, int x, int y, int seb,
                   int anchor = kTopLeft, int padding = 0, int scale = 100) {
    return DrawNum(g, res, std::to_string(value), x, y, seb, anchor, padding, scale);
}

// Lib::DrawStringBoldLite, drawn with Graphics::DrawString2
inline void DrawStringBoldLite2(Graphics& g, std::string_view text, float x, float y, int32_t edge,
                                int anchor = kTopLeft) {
    int32_t own = g.GetColor();
    for (auto [dx, dy] : {std::pair(0, -1), {0, 1}, {-1, 0}, {1, 0}})
        g.DrawString2(text, x + float(dx), y + float(dy), anchor, edge);
    g.SetColor(own);
    g.DrawString2(text, x, y, anchor);
}

// The same margin on all four sides
inline TouchOption& Margin(TouchOption& option, int margin) {
    return option.Margin(margin, margin, margin, margin);
}

inline void DrawFurnitureIcon(Graphics& g, int x, int y, const MapChipData& chip,
                              int anchor = kTopLeft, int scale = 100) {
    DrawMapChipIcon(g, x, y, chip, anchor, scale);
}

}  // namespace game
