#include "game/screens/widgets/buttons.h"

#include "base/deref.h"
#include "game/main/app_data.h"
#include "game/main/colors.h"
#include "game/main/resource_sets.h"
#include "game/view/game_view.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {
namespace {

enum ComSprites { DIGITS = 26, BASE = 32, CANCEL = 33, DIAMOND = 55 };
constexpr int kHeight = 24, kCap = 2;
constexpr int kEdge = AppData::Rgb(0xD7, 0xD7, 0xD7);

ResourceManager& Com() { return Deref(AppData::GetResourceManager(AppData::RSRES_COM)); }

void AddTouch(Graphics& g, int kind, int x, int y, int w, int value, const TouchOption& option) {
    if (kind != 0) GameView::AddTouch(g, kind, x, y, w, kHeight, value, option);
}

}  // namespace

void DrawButtonBase(Graphics& g, int x, int y, int w) {
    Com().DrawSeb(g, x, y, BASE, 0);
    Com().seb[BASE]->DrawRect(g, x + kCap, y, w - 2 * kCap, kHeight, 1, Seb::WrapModes::Scale,
                              Seb::WrapModes::Scale);
    Com().DrawSeb(g, x + w - kCap, y, BASE, 2);
}

void DrawButton(Graphics& g, std::string_view text, int x, int y, int w, int kind, int value,
                const TouchOption& option) {
    DrawButtonBase(g, x, y, w);
    std::string words = Language::LT(text), tag;
    if (size_t from = words.find('<'), to = words.find('>', from); to != words.npos) {
        tag = words.substr(from, to + 1 - from);
        words.erase(from, to + 1 - from);
    }
    int tagWidth = tag.empty() ? 0 : TextLayout::StringWidth(g.GetFont(), tag);
    int left = x + (w - tagWidth - g.StringWidth(words)) / 2;
    g.SetColor(AppData::ColorBlack);
    if (!tag.empty()) g.DrawString2(tag, left, y + kHeight / 2, Graphics::ANCHOR_MIDDLE);
    g.DrawStringBold(words, left + tagWidth, y + kHeight / 2, kEdge, Graphics::ANCHOR_MIDDLE);
    AddTouch(g, kind, x, y, w, value, option);
}

void DrawCoinButton(Graphics& g, std::string_view text, int coins, int x, int y, int kind,
                    int value) {
    constexpr int kWidth = 94;
    DrawButtonBase(g, x, y, kWidth);
    Com().DrawSeb(g, x + 5, y + 4, DIAMOND);
    DrawNumImage(g, coins, DIGITS, x + 17, y + 12,
                 {.anchor = Graphics::ANCHOR_MIDDLE, .sign = false});
    g.SetColor(AppData::ColorBlack);
    g.DrawStringBold(text, x + 60, y + kHeight / 2, kEdge,
                     Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    AddTouch(g, kind, x, y, kWidth, value, {});
}

void DrawCancelButton(Graphics& g, int x, int y, int keyId) {
    Com().DrawSeb(g, x, y, CANCEL);
    GameView::AddTouch(g, ID_KEYCLICK, x, y, 22, 22, VALUE_KEY | keyId,
                       TouchOption::Create().Margin(20, 20, 20, 20));
}

void DrawButtonEx(Graphics& g, int button, std::string_view text, int x, int y, int resId,
                  int sebId, const TouchOption& option) {
    ResourceManager& res = Deref(AppData::GetResourceManager(resId));
    Rect box = GetSpriteRect(res, sebId);
    DrawSprite(g, res, sebId, x, y);
    g.DrawString(text, x + box.width / 2, y + box.height / 2,
                 Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE);
    GameView::AddButton(g, button, x, y, box.width, box.height, option);
}

}  // namespace game
