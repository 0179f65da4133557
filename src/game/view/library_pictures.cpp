/*
 * Builds windows, boxes, labels, buttons and sprites out of rectangles, texts and sprite sets. The
 * box functions end in a DrawBox that takes a list of colours, the borders first and the
 * background last. The buttons also register their touch areas with GameView, so drawing and input
 * come from the same call. What they change in Graphics lasts in some cases: SetOffsetPos leaves
 * the origin moved, and the sprite functions leave the flip mode at FLIP_NONE.
 */
#include "game/view/library_pictures.h"

#include <vector>

#include "base/deref.h"
#include "base/string_util.h"
#include "game/common/colors.h"
#include "game/common/resource_sets.h"
#include "game/view/effect_ids.h"
#include "game/view/figures.h"
#include "game/view/game_view.h"
#include "game/view/library_drawing.h"
#include "game/view/number_image.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "game/view/windows.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"
#include "graphics/seb.h"
#include "graphics/text_layout.h"
#include "language/language.h"

namespace game {

// ---- Positions

std::array<int, 2> SetOffsetPos(Graphics& g, int width, int height, int offsetY, int areaHeight,
                                int anchor) {
    int viewWidth = GameView::GetInstance().GetGameWidth();
    auto at = Lib::GetAnchorPos(width, height, 0, offsetY, viewWidth, areaHeight, anchor);
    // The origin stays here after the call, so later drawing counts from this corner.
    g.SetOrigin(at[0], at[1]);
    return at;
}

std::array<int, 2> WindowOffsetPos(Graphics& g, AppData::WindowType type, int offsetY) {
    const auto& [width, height] = AppData::WINDOW_SIZES[type];
    return SetOffsetPosCenter(g, width, height, offsetY);
}

// ---- Windows, boxes and texts

void DrawWindow(Graphics& g, int width, int height, int top, std::string_view title, int center) {
    using AppData::Rgb;
    // "部品見本 3": the words before the number are translated separately.
    std::string words = Language::TranslateSoftLabel(title);
    // The rest of the title begins with the space itself, so the number stays apart from the
    // translated words.
    if (size_t space = words.rfind(' '); space != words.npos)
        words = Language::TranslateText(words.substr(0, space)) + words.substr(space);
    // The middle of the window is at x = 120 and y = top + 120. A width of 200 and a height of 100
    // with top 0 give left = 20 and y = 70.
    int left = 120 - width / 2, y = top + 120 - height / 2;
    g.DrawRect(left - 1, y - 2, width + 1, height + 2, Rgb(77, 62, 56));
    // The fill has to come before the next two frames, because they lie on its edge and it would
    // cover them.
    g.FillRect(left, y - 1, width, height - 1, Rgb(236, 224, 203));
    g.DrawRect(left, y - 1, width - 1, height, Rgb(174, 158, 137));
    g.DrawRect(left, y - 1, width - 2, height - 1, Rgb(224, 206, 166));
    g.FillRect(left, y + 16, width - 2, 1, Rgb(174, 158, 137));
    g.FillRect(left, y + 17, width - 2, 1, Rgb(240, 232, 210));
    g.DrawString(words, center, y + 2, Graphics::ANCHOR_CENTER, AppData::DEF_COLOR_BLACK);
}

void DrawBox(Graphics& g, int left, int top, int right, int bottom) {
    using AppData::Rgb;
    // The parameters are edges, but the other DrawBox wants sizes: left 10 and right 50 become a
    // width of 40.
    DrawBox(g, left, top, right - left, bottom - top,
            {Rgb(180, 160, 134), Rgb(252, 231, 200), Rgb(206, 187, 153), Rgb(254, 242, 222)});
}

std::array<int, 4> DrawCommand(Graphics& g, std::string_view text, int x, int y, int width,
                               int anchor, bool active) {
    int height = g.GetFont().GetHeight();
    int32_t color = g.GetColor();
    if (active) {
        g.FillRect(x, y - 1, width, height + 2, AppData::COLOR_COMMAND_BG);
        // A grey label keeps its colour even on the highlighted background.
        if (color != Graphics::GRAY) g.SetColor(AppData::COLOR_COMMAND_TEXT);
    }
    // x and y are the corner of the label, but DrawString needs the point that the anchor refers
    // to. In a width of 80, centred text goes to x + 40 and right-aligned text to x + 80. The
    // anchors are bits, so the horizontal and the vertical one are tested separately.
    int across = anchor & Graphics::ANCHOR_CENTER  ? width / 2
                 : anchor & Graphics::ANCHOR_RIGHT ? width
                                                   : 0;
    if (anchor & Graphics::ANCHOR_MIDDLE) y += height / 2;
    if (anchor & Graphics::ANCHOR_BOTTOM) y += height;
    g.DrawString(text, x + across, y, anchor);
    // Undoes the colour of the highlight, so that the next label starts with the colour that the
    // caller has set.
    g.SetColor(color);
    // The same area as the highlight, with one pixel above and below the line of text, whether it
    // is active or not.
    return {x, y - 1, width, height + 2};
}

void DrawBox3(Graphics& g, int x, int y, int width, int height,
              std::span<const int32_t> borderColors, int bgColor) {
    // The span can't grow, so the colours are copied to put the background behind the borders.
    std::vector<int32_t> colors(borderColors.begin(), borderColors.end());
    colors.push_back(bgColor);
    DrawBox(g, x, y, width, height, colors);
}

void DrawTextBox(Graphics& g, std::string_view text, int textColor, int centerX, int y, int width,
                 std::span<const int32_t> borderColors, int bgColor) {
    constexpr int kHeight = 19;
    // centerX is the middle for both the box and the text: a width of 100 around 120 starts at 70.
    DrawBox3(g, centerX - width / 2, y, width, kHeight, borderColors, bgColor);
    g.DrawString(text, centerX, y + 4, Graphics::ANCHOR_CENTER, textColor);
}

void DrawShadedBox(Graphics& g, int x, int y, int width, int height, int borderColor, int bgColor,
                   int shadeColor) {
    // The shade goes first and one pixel further to the right and down, so that only a thin strip
    // of it shows beside the box.
    g.FillRect(x + 1, y + 1, width, height, shadeColor);
    DrawBox(g, x, y, width, height, {borderColor, bgColor});
}

void FillRectWithFinger(Graphics& g, int x, int y, int width, int height, int color) {
    constexpr int kFinger = 2;
    g.FillRect(x, y, width, height, color);
    Sprites().DrawSeb(g, x + width - 4, y + height / 2 - 4, kFinger);
}

void DrawStringArray(Graphics& g, std::span<const std::string> texts, int x, int y, int step,
                     std::span<const int> colors, int anchor, int fontSize) {
    g.PushFont(fontSize);
    // The step is in the head of the loop, so it is also taken for empty texts. The last colour
    // serves for all further texts: four texts with two colours use the colours 0, 1, 1, 1. There
    // must be at least one colour.
    for (size_t i = 0; i < texts.size(); i++, y += step)
        if (!texts[i].empty())
            g.DrawString(texts[i], x, y, anchor, colors[std::min(i, colors.size() - 1)]);
    g.PopFont();
}

void DrawStringArray(Graphics& g, std::span<const std::string> texts, int x, int y, int step,
                     int color, int anchor, int fontSize) {
    // The span points to the parameter, which lives until the inner call is over.
    DrawStringArray(g, texts, x, y, step, std::span(&color, 1), anchor, fontSize);
}

void DrawReslutText(Graphics& g, std::string_view text, int x, int y) {
    constexpr int kWidth = 211, kHeight = 14;
    g.PushFont(10);
    TextLayout::Draw(g, text, x, y + 1, kWidth, kHeight, AppData::ColorBlack, 0, kMiddle);
    g.PopFont();
}

std::optional<TextFormat> LF(std::string_view format, const Graphics& g, std::string_view text,
                             int width) {
    if (Language::Japanese()) return std::nullopt;
    const Font& font = g.GetFont();
    TextFormat fitting(format);
    if (font.StringWidth(&fitting, text) <= width) return fitting;
    // The search begins one size below the font of the format, or at the height of the current
    // font if the format names none.
    int size = fitting.font > 0 ? fitting.font - 1 : font.GetHeight();
    if (size < 2) return std::nullopt;
    auto fields = StringUtil::Split(std::string(format), ",");
    std::string x = fields.size() > 1 ? fields[1] : "";
    // Tries one size after another and stops at the first that fits. Size 2 is the smallest and is
    // returned even if the text is still too wide. The second field of the format is kept, and the
    // third grows as the size falls: size 9 gives +2, size 5 gives +4.
    do fitting = TextFormat(fmt::format("{},{},+{}", size, x, (13 - size) / 2));
    while (font.StringWidth(&fitting, text) > width && --size >= 2);
    return fitting;
}

// ---- Buttons

void FillCommandArea(Graphics& g, bool focus, int x, int y, int width, int height, int touchId,
                     int touchValue) {
    // Without a visible part there is no touch area.
    if (auto seen = Lib::ClipArea(g, {x, y, width, height}))
        GameView::AddTouch(g, touchId, seen->x, seen->y, seen->width, seen->height, touchValue);
    if (focus) g.FillRect(x, y, width, height, AppData::DEF_CURSOR_COLOR);
}

void DrawCoinButton(Graphics& g, std::string_view text, int coins, int x, int y, int touchId,
                    int touchValue) {
    constexpr int kWidth = 94, kHeight = 24;
    DrawWide(g, Sprites(), RESCOM_SEB_BUTTON_WIDE, x, y, kWidth);
    Sprites().DrawSeb(g, x + 5, y + 4, RESCOM_SEB_COIN_MINI);
    DrawNumImage(g, coins, RESCOM_SEB_NUM_BLUE, x + 17, y + 12,
                 {.anchor = Graphics::ANCHOR_MIDDLE, .sign = false});
    g.SetColor(AppData::Rgb(0x32, 0x32, 0x32));
    g.DrawStringBold(text, x + 60, y + 12, AppData::Rgb(0xD7, 0xD7, 0xD7), kMiddle);
    // With touchId 0 the button is only a picture.
    if (touchId != 0) GameView::AddTouch(g, touchId, x, y, kWidth, kHeight, touchValue);
}

void DrawCancelButton(Graphics& g, int x, int y, int key) {
    constexpr int kSize = 22, kReach = 20;
    Sprites().DrawSeb(g, x, y, RESCOM_SEB_CLOSE);
    // The cross is small, so a margin of 20 pixels on each side makes it easier to hit. The key
    // travels in the touch value, together with VALUE_KEY.
    GameView::AddTouch(g, ID_KEYCLICK, x, y, kSize, kSize, VALUE_KEY | key,
                       TouchOption::Create().Margin(kReach, kReach, kReach, kReach));
}

// ---- Sprites

void DrawSebFlip(Graphics& g, int x, int y, ResourceManager& res, int sebId, int frame,
                 int flipMode) {
    for (const auto& sprite : Deref(res.seb[sebId].get()).GetSprites(frame)) {
        // Layers may be empty, and a negative texId can't be used to look up a picture.
        if (!sprite || sprite->texId < 0) continue;
        // Only the picture of each sprite is flipped. Its offset from x and y stays as it is.
        g.SetFlipMode(flipMode);
        g.DrawImage(res.GetImage(sprite->texId), float(x + sprite->transX),
                    float(y + sprite->transY), sprite->u, sprite->v, sprite->w, sprite->h);
        g.SetFlipMode(Graphics::FLIP_NONE);
    }
}

void DrawRotateImage(Graphics& g, const Ref<Image>& image, int x, int y, int sourceX, int sourceY,
                     int width, int height, int angle, int quality) {
    // The oldest copy comes first, so that the one with the full angle lies on top. Angle 90 with
    // quality 2 draws 86, 88 and 90 degrees.
    for (int trail = quality; trail >= 0; trail--) {
        g.PushMatrix(Matrix::Rotate(float(angle - 2 * trail), 0, 0));
        g.BeginLocalCoordination(float(x), float(y));
        // The picture starts half its size before the local origin, which makes (x, y) its middle
        // and the point it turns around.
        g.DrawImage(image, float(-(width / 2)), float(-(height / 2)), sourceX, sourceY, width,
                    height);
        g.EndLocalCoordination();
        g.PopMatrix();
    }
}

void DrawHumanImg(Graphics& g, int x, int y, int sebId, int frame, int picture, int scale,
                  int gadget) {
    ResourceManager& body = Sprites(AppData::RSRES_BODY);
    const Seb& seb = Deref(body.seb[sebId].get());
    // Frames start again after the last one: with 4 frames, 5 becomes 1. The minimum of 1 prevents
    // a division by zero for a sprite without frames.
    frame %= std::max(seb.GetMaxFrame(), 1);
    for (const auto& sprite : seb.GetSprites(frame)) {
        if (!sprite) continue;
        // Sprites with texId 0 show the thing in the hand, which comes from its own set. If that
        // set is null, they use the picture of the body.
        ResourceManager* gadgets =
            sprite->texId == 0 ? AppData::GetResourceManager(AppData::RSRES_GADGET) : nullptr;
        const Ref<Image>& image =
            gadgets ? gadgets->GetImage(std::max(gadget, 0)) : body.GetImage(picture);
        if (sprite->reverseU) g.SetFlipMode(Graphics::FLIP_HORIZONTAL);
        // The scale is in percent and applies to offsets as well as sizes, so that the parts of
        // the body stay together: at 150 an offset of 10 becomes 15.
        g.DrawScaledImage(image, float(x + sprite->transX * scale / 100),
                          float(y + sprite->transY * scale / 100), float(sprite->w * scale / 100),
                          float(sprite->h * scale / 100), sprite->u, sprite->v, sprite->w,
                          sprite->h);
        g.SetFlipMode(Graphics::FLIP_NONE);
    }
}

Rect GetBRectSeb(const Seb& seb, int x, int y, int frame) {
    Rect r = seb.GetBoundingRect(frame);
    // The box of the frame is relative to the point where the sprite is drawn, so only its corner
    // moves.
    return {x + r.x, y + r.y, r.width, r.height};
}

void DrawFireWorks(Graphics& g, int frame, int x, int y) {
    DrawEffectSeb(g, frame, x, y, EffectIds::SebId(EffectIds::FIREWORK_00), EffectIds::FIREWORK_00);
}

}  // namespace game
