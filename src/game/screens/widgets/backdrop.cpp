/*
 * Draws the backgrounds of screens: a scaled curtain, a moving pattern of tiles, and a framed
 * landscape with a scene clipped to it.
 */
#include "game/screens/widgets/backdrop.h"

#include <algorithm>

#include "game/view/game_view.h"
#include "game/view/sprite_drawing.h"
#include "game/view/sprites.h"
#include "graphics/graphics.h"
#include "graphics/image.h"
#include "graphics/resource_manager.h"

namespace game {

void DrawCurtain(Graphics& g) {
    GameView& view = GameView::GetInstance();
    int width = view.GetGameWidth(), height = view.GetGameHeight();
    Rect box = GetSpriteRect(Sprites(), RESCOM_SEB_CURTAIN);
    // The shorter side is used so that the scaled sprite is large enough both ways. At least 1
    // avoids a division by zero.
    int size = std::max(std::min(box.width, box.height), 1);
    // This rounds up: a side of 64 for a length of 480 gives (480 + 63) / 64 = 8, so a scale of
    // 800 percent.
    int steps = (std::max({width, height, 480}) + size - 1) / size;  // integer, for square pixels
    DrawSprite(g, Sprites(), RESCOM_SEB_CURTAIN, width / 2, height,
               {.frame = 0, .scale = steps * 100});
}

void DrawBgPanel(Graphics& g, int frame) {
    const Ref<Image>& tile = Sprites().GetImage(RESCOM_IMG_PANEL);
    // A tile without a size would make the loops below run forever.
    if (!tile || tile->GetWidth() < 1 || tile->GetHeight() < 1) return;
    GameView& view = GameView::GetInstance();
    int w = tile->GetWidth(), h = tile->GetHeight();
    // Starting up to one tile before the edge leaves no gap: with h = 16, frame 5 starts at -11,
    // then 5, then 21.
    for (int y = frame % h - h; y < view.GetGameHeight(); y += h)
        for (int x = frame % w - w; x < view.GetGameWidth(); x += w) g.DrawImage(tile, x, y);
}

void DrawBackdrop(Graphics& g, const std::function<void()>& drawScene, BackdropKind kind) {
    DrawSprite(g, Sprites(AppData::RSRES_EVENT), kind, 2, 45, {.frame = 0});
    g.ClipRect(3, 46, 230, 116, true);
    drawScene();
    g.PopClip();
}

}  // namespace game
