#include "game/screens/widgets/status.h"

#include <algorithm>

#include "base/deref.h"
#include "game/main/number_text.h"
#include "game/main/resource_sets.h"
#include "game/view/number_image.h"
#include "game/view/windows.h"
#include "graphics/graphics.h"
#include "graphics/resource_manager.h"
#include "graphics/text_layout.h"

namespace game {
namespace {

enum ComSprites { DIGITS = 26, STOCK_DIGITS = 99, SMALL_BALLOON = 158, SHORT_DIGITS = 293 };
constexpr int kStaminaMark = 37;  // in the set effect
constexpr int kMarkWidth = 22;
constexpr int kMiddle = Graphics::ANCHOR_CENTER | Graphics::ANCHOR_MIDDLE;

ResourceManager& Com() { return Deref(AppData::GetResourceManager(AppData::RSRES_COM)); }

}  // namespace

void DrawStamina(Graphics& g, std::string_view stamina, int x, int y, int anchor) {
    int width = GetNumImageWidth(Com(), stamina, DIGITS) + kMarkWidth;
    int height = GetNumImageHeight(Com(), DIGITS);
    auto [left, top] = Graphics::GetAnchorPosition(x, y, width, height, anchor);
    Deref(AppData::GetResourceManager(AppData::RSRES_EFFECT))
        .DrawSebAnchor(g, left + kMarkWidth / 2, top + height / 2, kStaminaMark, 0, kMiddle);
    DrawNumImage(g, stamina, DIGITS, left + width, top, {.anchor = Graphics::ANCHOR_RIGHT});
}

void DrawStaminaBox(Graphics& g, std::string_view stamina, int x, int y, int w, int h,
                    int borderColor, int color) {
    const int32_t box[] = {borderColor, color};
    FillBox(g, x, y, w, h, box);
    DrawStamina(g, stamina, x + w / 2, y + h / 2, kMiddle);
}

int DrawItemStockAndNum(Graphics& g, int stock, int num, int x, int y, int anchor) {
    int digits = stock < num ? SHORT_DIGITS : STOCK_DIGITS;
    std::string need = fmt::to_string(num);
    int needWidth = GetNumImageWidth(Com(), need, digits);
    int stockWidth =
        DrawNumImage(g, AppData::LT("x<0>", stock), digits, x, y - 7, {.anchor = anchor});
    DrawNumImage(g, need, digits, x + 1, y, {.anchor = anchor});
    DrawNumImage(g, "/", digits, x - needWidth, y, {.anchor = anchor});
    return std::max(stockWidth, needWidth + GetNumImageWidth(Com(), "/", digits));
}

void DrawCoinDepositBox(Graphics& g, int x, int y, std::string_view pic, int deposit) {
    constexpr int32_t kBox[] = {AppData::Rgb(0xFF, 0xF1, 0xE2), AppData::Rgb(0xBF, 0xA1, 0x82)};
    FillBox(g, x, y, 90, 23, kBox);
    g.DrawString2(fmt::format("<pic={}>", pic), x + 4, y + 2);
    DrawNumImage(g, fmt::format("×{}", deposit), DIGITS, x + 82, y + 6,
                 {.anchor = Graphics::ANCHOR_RIGHT});
}

void DrawFukidashiMini(Graphics& g, std::string_view text, int x, int y, int color) {
    Com().DrawSeb(g, x, y, SMALL_BALLOON);
    g.DrawString(text, x, y - 15, kMiddle, color);
}

}  // namespace game
