/*
 * Draws buttons and arrows and, in the same call, registers the areas where they can be touched.
 * The text buttons share DrawAndRegister, and their public functions differ in how they build the
 * Region that a touch reports. A button without a region, or a disabled one, is drawn but gets no
 * touch area. The arrows register a button number or a key, depending on the function.
 */
#include "game/screens/widgets/key_buttons.h"

#include <bit>
#include <optional>

#include "base/deref.h"
#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/wide_katakana.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kReach = 22;  // touch margin of an arrow

// What a touch reports. Both numbers are passed on unchanged to the touch functions.
struct Region {
    int kind, value;
};
void DrawAndRegister(Graphics& g, std::string_view text, int x, int y, std::optional<Region> region,
                     const ButtonLook& look) {
    Rect box = GetSpriteRect(Sprites(), look.seb);
    // A width of 0 means the natural width of the sprite. Any other width is drawn by DrawWide,
    // which doesn't register a touch, so that branch adds its own.
    int width = look.width ? look.width : box.width, height = box.height;
    // Not upwards: there often lies a list, and a touch on its last row would press the button,
    // too.
    TouchOption touch = TouchOption::Create().Margin(6, 6, 0, 6);
    // This mode stays on until the end of the function, so the text turns pale together with the
    // box.
    if (!look.enabled) g.SetRenderMode(Graphics::OP_ADD, 112, 143);  // pale
    if (look.width) {
        DrawWide(g, Sprites(), look.seb, x, y, width);
        if (look.enabled && region)
            GameView::AddTouch(g, region->kind, x, y, width, height, region->value, touch);
    } else if (look.enabled && region) {
        DrawTouchButton(
            g, Sprites(), look.seb, x, y,
            {.kind = region->kind, .value = region->value, .sprite = {.frame = 0}, .touch = touch});
    } else {
        DrawSprite(g, Sprites(), look.seb, x, y);
    }

    // 0 stands for the default colour, so a colour with the value 0 can't be asked for.
    int color = look.fontColor ? look.fontColor : AppData::ColorBlack;
    int edge = look.edgeColor ? look.edgeColor : AppData::ColorWhite;
    int middleX = x + width / 2, middleY = y + height / 2;
    g.PushFont(look.fontSize);
    g.SetColor(color);
    // The translated text is what decides below between a plain line and markup.
    std::string words = Language::LT(text);
    // A price of 0 is shown; a negative one means there is none. Without words the coin and number
    // are centred, otherwise they stand at the left and the words at the right.
    if (look.price >= 0) {
        DrawNumImageWithHeader(g, RESCOM_SEB_COIN_MINI, look.frame, look.price, RESCOM_SEB_NUM_M_02,
                               words.empty() ? middleX : x + 6, middleY,
                               words.empty() ? kMiddle : Graphics::ANCHOR_MIDDLE);
        g.DrawStringBold(words, x + width - 8, middleY, edge,
                         Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
    } else if (words.find_first_of("<\n") == std::string::npos) {
        constexpr int kEdges = 8, kSmallest = 8;
        words = WidenKatakana(g, words, width - kEdges);
        // The font shrinks by 2 until the words fit or the size is 8 or less: 12 may become 10,
        // then 8. Popping before each push leaves exactly one font on the stack for the PopFont at
        // the end.
        for (int size = look.fontSize; size > kSmallest && g.StringWidth(words) > width - kEdges;) {
            g.PopFont();
            g.PushFont(size -= 2);
        }
        g.DrawStringBold(words, middleX, middleY, edge, kMiddle);
    } else {
        constexpr int kPadding = 10;
        // All pieces get the same area, so they lie side by side only if their markup places them.
        // A piece with "<po" therefore gets no centring.
        for (const std::string& piece : StringUtil::Split(words, "&"))
            TextLayout::Draw(g, piece, x + kPadding, y, width - 2 * kPadding, height, color, 4,
                             piece.find("<po") == std::string::npos ? kMiddle : 0);
    }
    g.PopFont();
    if (!look.enabled) g.SetRenderMode();
}

}  // namespace

void DrawButton(Graphics& g, std::string_view text, int x, int y, int number,
                const ButtonLook& look) {
    // The number is merged with a flag by a bitwise or, so it must not use the bits of
    // VALUE_BUTTON.
    DrawAndRegister(g, text, x, y, Region{ID_BUTTON, VALUE_BUTTON | number}, look);
}

void DrawButton2(Graphics& g, std::string_view text, int x, int y, int key, const ButtonLook& look,
                 int id, int value) {
    // An explicit value wins over the key. If both are -1, the region stays empty and the button
    // is only a picture.
    std::optional<Region> region;
    if (value != -1)
        region = {id, value};
    else if (key != -1)
        region = {id, std::countr_zero(uint32_t(key))};
    DrawAndRegister(g, text, x, y, region, look);
}

void DrawButton2WithCoin(Graphics& g, int coin, std::string_view text, int x, int y, int key,
                         ButtonLook look, int id, int value) {
    // look is a copy, so the caller's own look keeps its price.
    look.price = coin;
    DrawButton2(g, text, x, y, key, look, id, value);
}

void DrawButtonEx(Graphics& g, int button, std::string_view text, int x, int y,
                  ResourceManager& res, int sebId, const TouchOption::Sides& margin) {
    // The first sprite gives the size for both the centre of the text and the touch area. If there
    // is none, a default Sprite takes its place.
    Sprite s = Deref(res.seb[sebId].get()).GetSprite(0, 0).value_or(Sprite{});
    DrawSprite(g, res, sebId, x, y);
    g.DrawString(Language::LT(text), x + s.w / 2, y + s.h / 2, kMiddle);
    GameView::AddButton(
        g, button, x, y, s.w, s.h,
        TouchOption::Create().Margin(margin.left, margin.right, margin.top, margin.bottom));
}

void DrawArrow(Graphics& g, int x, int y, bool right, int number, int frame, int valueType) {
    Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS, frame, right);
    // The area is a square of 44 pixels around the arrow, with the extra margin set to 0.
    GameView::AddTouch(g, ID_BUTTON_PRESS, x - kReach, y - kReach, 2 * kReach, 2 * kReach,
                       valueType | number, TouchOption::Create().Margin(0, 0, 0, 0));
}

void DrawTurnArrows(Graphics& g, int left, int right, int y, int frame) {
    constexpr int kBelow = 16;  // the list and its scroll bar begin there
    for (bool next : {false, true}) {
        int x = next ? right : left;
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS, frame, next);
        // A touch is reported as the left or right key, so a screen can handle it like the key
        // itself. The area reaches 22 above y but only 16 below, to stay off the list.
        GameView::AddTouch(g, ID_KEYPRESS, x - kReach, y - kReach, 2 * kReach, kReach + kBelow,
                           next ? KEYID_RIGHT : KEYID_LEFT);
    }
}

void DrawArrowLR(Graphics& g, int y, const ArrowPair& p) {
    constexpr int kSide = 24, kRim = 27, kFar = 120;
    int middle = p.offsetX + p.winW / 2;
    for (bool right : {false, true}) {
        // The arrows stand p.w apart around the middle of the window: offsetX 0, winW 240 and w
        // 200 put them at x 20 and 220.
        Sprites().DrawSeb(g, middle + (right ? p.w : -p.w) / 2, y, RESCOM_SEB_ARROWS, p.frame,
                          right);
        int key = right ? p.rightKey : p.leftKey;
        TouchOption touch = TouchOption::Create(p.touchFlag);
        // The top anchor is tested first and makes two strips at the upper edge of the view. The
        // middle anchor makes strips at the sides, centred on y. With neither, the arrows are
        // drawn without a touch area.
        if (p.touchAnchor & Graphics::ANCHOR_TOP)
            GameView::AddTouch(
                g, ID_KEYPRESS, p.offsetX + (right ? kFar : 0), 0, kFar, kRim, key,
                touch.Margin(right ? -p.offsetX : 0, right ? 0 : -p.offsetX, kFar, 20));
        else if (p.touchAnchor & Graphics::ANCHOR_MIDDLE)
            GameView::AddTouch(g, ID_KEYPRESS, p.offsetX + (right ? p.winW - kSide : 0),
                               y - p.h / 2, kSide, p.h, key,
                               touch.Margin(kFar, kFar - p.offsetX, 5, 5));
    }
}

// x and y are the anchor point of a box of w by h; the result is its left top corner.
Pos AnchorPos(int x, int y, int w, int h, int anchor) {
    auto [left, top] = Graphics::GetAnchorPosition(x, y, w, h, anchor);
    return {left, top};
}

}  // namespace game
