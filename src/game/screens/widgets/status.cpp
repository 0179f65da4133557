/*
 * Draws stamina, a coin deposit and a small speech balloon at places given by the caller.
 * DrawStaminaBox only adds a box and leaves the content to DrawStamina, centered. The functions
 * keep no state.
 */
#include "game/screens/widgets/status.h"

#include <algorithm>

#include "game/common/number_text.h"
#include "game/view/amount.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

// Room for the stamina picture on the left of the digits.
constexpr int kMarkWidth = 22;

}  // namespace

void DrawStamina(Graphics& g, std::string_view stamina, int x, int y, int anchor, bool enough) {
    // Picture and digits are measured together, so the anchor applies to both as one block. Digits
    // of 30 pixels make it 52 wide; centered at x = 100 it starts at 74, the middle of the picture
    // is at 85, and the digits end at 126.
    int width = GetNumImageWidth(Sprites(), stamina, RESCOM_SEB_NUM_BLUE) + kMarkWidth;
    int height = GetNumImageHeight(Sprites(), RESCOM_SEB_NUM_BLUE);
    auto [left, top] = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    Sprites(AppData::RSRES_EFFECT)
        .DrawSebAnchor(g, left + kMarkWidth / 2, top + height / 2, RESEFFECT_SEB_STAMINA, 0,
                       kMiddle);
    DrawAmount(g, stamina, enough, left + width, top, {.anchor = Graphics::ANCHOR_RIGHT});
}

void DrawStaminaBox(Graphics& g, std::string_view stamina, int x, int y, int w, int h,
                    int borderColor, int color, bool enough) {
    DrawBox(g, x, y, w, h, {borderColor, color});
    DrawStamina(g, stamina, x + w / 2, y + h / 2, kMiddle, enough);
}

void DrawCoinDepositBox(Graphics& g, int x, int y, std::string_view pic, int deposit) {
    DrawBox(g, x, y, 90, 23, {AppData::Rgb(0xFF, 0xF1, 0xE2), AppData::Rgb(0xBF, 0xA1, 0x82)});
    g.DrawString2(fmt::format("<pic={}>", pic), x + 4, y + 2);
    DrawNumImage(g, fmt::format("×{}", deposit), RESCOM_SEB_NUM_BLUE, x + 82, y + 6,
                 {.anchor = Graphics::ANCHOR_RIGHT});
}

void DrawFukidashiMini(Graphics& g, std::string_view text, int x, int y, int color) {
    // Long words need a wider balloon than the picture
    constexpr int kRoom = 56, kMargin = 5, kHeight = 17, kTail = 6;
    int width = g.StringWidth(Language::LT(text));
    // Up to 56 pixels the ready picture is used. A text of 70 pixels gets a drawn balloon from x −
    // 40 to x + 40, which is the text with a margin of 5 on both sides.
    if (width > kRoom)
        DrawFukidashi(g, x - width / 2 - kMargin, y - 22, width + 2 * kMargin, kHeight,
                      width / 2 + kMargin + kTail);
    else
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_BALLOON_MINI);
    g.DrawString(text, x, y - 15, kMiddle, color);
}

}  // namespace game
