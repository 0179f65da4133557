#include "game/screens/widgets/buttons.h"

#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kReach = 22;  // of an arrow

}  // namespace

void DrawButton(Graphics& g, std::string_view text, int x, int y, int number,
                const ButtonLook& look) {
    Rect box = GetSpriteRect(Sprites(), look.seb);
    int width = look.width ? look.width : box.width, height = box.height;
    TouchOption touch = TouchOption::Create().Margin(6, 6, 6, 6);
    if (!look.enabled) g.SetRenderMode(Graphics::OP_ADD, 112, 143);  // pale
    if (look.width) {
        DrawWide(g, Sprites(), look.seb, x, y, width);
        if (look.enabled)
            GameView::AddTouch(g, ID_BUTTON, x, y, width, height, VALUE_BUTTON | number, touch);
    } else if (look.enabled) {
        DrawTouchButton(g, Sprites(), look.seb, x, y,
                        {.kind = ID_BUTTON,
                         .value = VALUE_BUTTON | number,
                         .sprite = {.frame = 0},
                         .touch = touch});
    } else {
        DrawSprite(g, Sprites(), look.seb, x, y);
    }

    int color = look.fontColor ? look.fontColor : AppData::ColorBlack;
    int edge = look.edgeColor ? look.edgeColor : AppData::ColorWhite;
    int middleX = x + width / 2, middleY = y + height / 2;
    g.PushFont(look.fontSize);
    g.SetColor(color);
    std::string words = Language::LT(text);
    if (look.price >= 0) {
        DrawNumImageWithHeader(g, RESCOM_SEB_COIN_MINI, look.frame, look.price, RESCOM_SEB_NUM_M_02,
                               words.empty() ? middleX : x + 6, middleY,
                               words.empty() ? kMiddle : Graphics::ANCHOR_MIDDLE);
        g.DrawStringBold(words, x + width - 8, middleY, edge,
                         Graphics::ANCHOR_RIGHT | Graphics::ANCHOR_MIDDLE);
    } else if (words.find_first_of("<\n") == std::string::npos) {
        constexpr int kEdges = 8, kSmallest = 8;
        for (int size = look.fontSize; size > kSmallest && g.StringWidth(words) > width - kEdges;) {
            g.PopFont();
            g.PushFont(size -= 2);
        }
        g.DrawStringBold(words, middleX, middleY, edge, kMiddle);
    } else {
        constexpr int kPadding = 10;
        for (const std::string& piece : StringUtil::Split(words, "&"))
            TextLayout::Draw(g, piece, x + kPadding, y, width - 2 * kPadding, height, color, 4,
                             piece.find("<po") == std::string::npos ? kMiddle : 0);
    }
    g.PopFont();
    if (!look.enabled) g.SetRenderMode();
}

void DrawArrow(Graphics& g, int x, int y, bool right, int number, int frame, int valueType) {
    Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS, frame, right);
    GameView::AddTouch(g, ID_BUTTON_PRESS, x - kReach, y - kReach, 2 * kReach, 2 * kReach,
                       valueType | number, TouchOption::Create().Margin(0, 0, 0, 0));
}

void DrawTurnArrows(Graphics& g, int left, int right, int y, int frame) {
    for (bool next : {false, true}) {
        int x = next ? right : left;
        Sprites().DrawSeb(g, x, y, RESCOM_SEB_ARROWS, frame, next);
        GameView::AddTouch(g, ID_KEYPRESS, x - kReach, y - kReach, 2 * kReach, 2 * kReach,
                           next ? KEYID_RIGHT : KEYID_LEFT);
    }
}

}  // namespace game
