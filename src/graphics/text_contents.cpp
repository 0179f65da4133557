#include "graphics/text_contents.h"

#include "graphics/graphics.h"

namespace morvo {

void TextContents::Draw(Graphics& g, float x, float y, int anchor) const {
    Font font = g.GetFont();
    font.SetSize(FontSize, true);
    if (WidthMax > 0)
        while (font.GetHeight() > Font::SmallestDrawn() && font.StringWidth(Text) > WidthMax)
            font.SetSize(font.GetHeight() - 1, false);
    if (!(anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM)))
        y += float((FontSize - font.GetHeight()) / 2);
    int32_t color = g.GetColor();
    g.PushFont(font);
    if (Style == Shadow) g.DrawString(Text, x + 1, y + 1, anchor, int32_t(0x40000000));
    g.SetColor(Color);
    if (Style == Bold)
        g.DrawStringBold(Text, x, y, Color2, anchor);
    else
        g.DrawString(Text, x, y, anchor);
    g.PopFont();
    g.SetColor(color);
}

}  // namespace morvo
