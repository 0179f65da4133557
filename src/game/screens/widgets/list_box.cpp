/*
 * Draws rows of lists at fixed offsets from their upper left corner, each painted from back to
 * front.
 */
#include "game/screens/widgets/list_box.h"

#include "game/common/colors.h"
#include "game/common/number_text.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"

namespace game {

void DrawMenuListBox(Graphics& g, std::string_view label, int x, int y) {
    DrawSprite(g, Sprites(), RESCOM_SEB_MENU_ROW, x, y);
    g.SetColor(AppData::ColorBlack);
    g.DrawStringBold(label, x + 47, y + 12, AppData::ColorWhite, kMiddle);
}

void DrawHumanListBox(Graphics& g, int x, int y, const HumanListBox& box) {
    using AppData::Rgb;
    DrawBox(g, x, y, HUMAN_LIST_BOX_CHIP_W, HUMAN_LIST_BOX_CHIP_H,
            {Rgb(0xC9, 0xC9, 0xC9), Rgb(0xDF, 0xDF, 0xDF), Rgb(0xF1, 0xF1, 0xF1)});
    // The flag only changes the colours of the field; figure and rank depend on their own members.
    if (box.empty)
        DrawBox(g, x + 2, y + 2, 28, 38, {Rgb(0xE3, 0xE3, 0xE3), Rgb(0xD5, 0xD5, 0xD5)});
    else
        DrawBox(g, x + 2, y + 2, 28, 38, {Rgb(0xFF, 0x9B, 0x9B), Rgb(0xEA, 0x7C, 0x7C)});
    // Calling an empty std::function would throw, hence the test. The feet are centred in the
    // field, 2 + 28 / 2 = 16, and 2 pixels above its lower edge.
    if (box.drawFigure) box.drawFigure(g, x + 16, y + 38);
    if (box.rank != -1) {
        g.PushFont(8);
        g.SetColor(AppData::ColorWhite);
        g.DrawStringBold(AppData::LT("ﾗﾝｸ:") + fmt::to_string(box.rank), x + 16, y + 2,
                         AppData::ColorBrown, Graphics::ANCHOR_CENTER);  // over any hat
        g.PopFont();
    }
    // The rank may have left the colour white, so it is set again for the name.
    g.SetColor(AppData::ColorBlack);
    g.DrawString(box.name, x + 38, y + 8);
}

}  // namespace game
