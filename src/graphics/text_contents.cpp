/*
 * Draws a text once in its own colour, or for a shadow first three times in a faint colour with
 * small offsets. Font and colour of the context are the old ones again afterwards.
 */
#include "graphics/text_contents.h"

#include "graphics/graphics.h"

namespace morvo {

void TextContents::Draw(Graphics& g, float x, float y, int anchor) const {
    int32_t color = g.GetColor();
    g.PushFont(FontSize);
    float room = float(WidthMax);
    // Smaller letters are still centred in their line.
    int inLine = anchor & (Graphics::ANCHOR_MIDDLE | Graphics::ANCHOR_BOTTOM) ? anchor : anchor & 7;
    // Moves x by the horizontal part of the anchor alone; a middle or bottom anchor reaches the
    // draw call through inLine.
    if (WidthMax > 0) x = Graphics::GetAnchorPositionF(x, y, room, 0, anchor & 7).first;
    auto draw = [&](float right, float down, int32_t fill) {
        g.SetColor(fill);
        if (WidthMax > 0 && Style == Bold)
            g.DrawTextBold(Text, x, y, room, Color2, inLine);
        else if (WidthMax > 0)
            g.DrawText(Text, x + right, y + down, room, inLine);
        else if (Style == Bold)
            g.DrawStringBold(Text, x, y, Color2, anchor);
        else
            g.DrawString(Text, x + right, y + down, anchor);
    };
    // The shadow comes first so that the text covers it.
    if (Style == Shadow)
        for (auto [right, down] : {std::pair(1, 0), {1, 1}, {0, 1}})
            draw(right, down, int32_t(0x40000000));
    draw(0, 0, Color);
    g.PopFont();
    g.SetColor(color);
}

}  // namespace morvo
