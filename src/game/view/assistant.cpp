#include "game/view/assistant.h"

#include <algorithm>

#include "app/touch.h"
#include "base/string_util.h"
#include "game/common/app_data.h"
#include "game/common/colors.h"
#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/touch_kind.h"
#include "game/view/windows.h"
#include "graphics/graph.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

constexpr int kPopup = 86;  // in the set game

}  // namespace

void DrawAssistFukidashi(Graphics& g, std::string_view text, int x, int y, int w, int h, int frame,
                         int offsetY) {
    // She covers the lower right corner. A balloon with one line grows to the left, so that the
    // text ends before her.
    constexpr int kOneLine = 25, kCovered = 20;
    int hidden = (g.StringWidth(Language::LT(text)) - w) / 2 + kCovered;
    if (h <= kOneLine && hidden > 0) {
        int more = std::min(2 * hidden, x);
        x -= more;
        w += more;
    }
    int bob = frame / 10 % 2;
    DrawFukidashi(g, text, AppData::ColorBlack, x, y + bob, w, h, w - 18, kMiddle);
    DrawChara(g, x + w - 11, y + h + offsetY + 19, RESCOM2_SEB_CHARA_TALK_L, frame,
              RESCOM2_IMG_WREN);
}

void DrawAssistCaption(Graphics& g, std::string_view text, int x, int y, int frame) {
    DrawBox(g, x, y, 218, 16, {AppData::Rgb(0xD1, 0x98, 0x5C), AppData::Rgb(0xFC, 0xF4, 0xC8)});
    constexpr int kRoom = 190;
    std::string words = Language::LT(text);
    bool isLong = g.StringWidth(words) > kRoom;
    if (isLong) g.PushFont(10);
    TextLayout::Draw(g, words, x + 26, y + 4, kRoom, 8, AppData::ColorBlack, 2, kMiddle);
    if (isLong) g.PopFont();
    g.PushImageClip(x, y - 2, 24, 17);
    DrawChara(g, x + 14, y + 26, RESCOM2_SEB_CHARA_TALK_R, frame, RESCOM2_IMG_WREN);
    g.PopImageClip();
}

void DrawAssistPopup(Graphics& g, int frame, const DrawComment& draw) {
    const GameView& view = GameView::GetInstance();
    int top = view.GetGameHeight() - Graph::Easing(0, kAssistPopupHeight, 10, frame, 100);
    g.PushOrigin((view.GetGameWidth() - 240) / 2, 0, false);
    Sprites(AppData::RSRES_GAME).DrawSeb(g, 0, top, kPopup);
    DrawChara(g, 9, top + 38, RESCOM2_SEB_CHARA_TALK_R, frame, RESCOM2_IMG_WREN);
    draw(g, 20, top + 3);
    // A tap on her words must not move what is being placed below them. The key is on the right.
    if (AppData::IsTopFormGame())
        GameView::AddTouch(g, ID_OVER, 0, top, 180, kAssistPopupHeight, 0,
                           TouchOption::Create().Margin(0, 0, 0, 0));
    g.PopOrigin();
}

void DrawAssistPopup(Graphics& g, int frame, std::string_view text) {
    constexpr int kWidth = 150;
    DrawAssistPopup(g, frame, [text](Graphics& panel, int x, int y) {
        // There is space for two lines, or for three lines of small text. Small text may reach the
        // button on the right.
        bool isLong = StringUtil::Split(text, "<br>").size() > 2 ||
                      TextLayout::StringWidth(panel.GetFont(), text) > kWidth;
        if (isLong) panel.PushFont(8);
        TextLayout::Draw(panel, text, x + 5, y + (isLong ? 1 : 3), kWidth + (isLong ? 6 : 0),
                         isLong ? 32 : 27, AppData::Rgb(0x50, 0x50, 0x50), isLong ? 3 : 2,
                         Graphics::ANCHOR_MIDDLE);
        if (isLong) panel.PopFont();
    });
}

}  // namespace game
