#pragma once

#include <cstdint>
#include <string_view>

#include "app/touch.h"
#include "base/rect.h"
#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
class ResourceManager;
class Seb;
}  // namespace morvo

namespace game {

// How screens draw sprites. A frame of −1 is the running one, a layer or picture of −1 means "as
// the sprite says", scale is in percent.
struct SpriteOption {
    int frame = -1, layer = -1, picture = -1, scale = 100, anchor = kTopLeft;
    bool flip = false;
};
void DrawSprite(Graphics& g, ResourceManager& res, int sebId, float x, float y,
                const SpriteOption& option = {});
// … with everything in a row
inline void DrawSebEx(Graphics& g, ResourceManager& res, float x, float y, int sebId,
                      int frame = -1, int scale = 100, int anchor = kTopLeft, int layer = -1) {
    DrawSprite(g, res, sebId, x, y,
               {.frame = frame, .layer = layer, .scale = scale, .anchor = anchor});
}
inline void DrawScaledSeb(Graphics& g, ResourceManager& res, float x, float y, int sebId, int frame,
                          int scale, int anchor = kTopLeft, int layer = -1, int picture = -1) {
    DrawSprite(
        g, res, sebId, x, y,
        {.frame = frame, .layer = layer, .picture = picture, .scale = scale, .anchor = anchor});
}
Rect GetSpriteRect(const ResourceManager& res, int sebId, int frame = 0);  // from its drawing point

// A button: the sprite, the look of being pressed, and its touch region.
//
//     DrawTouchButton(g, com, CLOSE, x, y, {.kind = ID_KEYCLICK, .value = KEYID_SOFT2});
struct ButtonOption {
    int kind, value = 0;
    SpriteOption sprite = {};
    TouchOption touch = {};
    bool dark = false;     // cannot be used now, but can be tapped
    bool inWorld = false;  // drawn into the picture of the world, which is enlarged later
};
void DrawTouchButton(Graphics& g, ResourceManager& res, int sebId, int x, int y,
                     const ButtonOption& button);

// The nine pieces of a speech balloon; the tail points down from `edge` pixels right of x.
void DrawFukidashi(Graphics& g, int x, int y, int width, int height, int edge,
                   bool flipEdge = false);
void DrawFukidashi(Graphics& g, std::string_view text, int32_t color, int x, int y, int width,
                   int height, int edge, int textAnchor, bool flipEdge = false,
                   int textLeftMargin = 0);

// A figure of the set com_2 with a picture of its own.
void DrawChara(Graphics& g, int x, int y, int sebId, int frame, int picture, int scale = 100);

// Some pictures pop out when a screen opens, or swing: counted per set, once an update.
void UpdateImageAnimations();
void ResetImageAnimation();

}  // namespace game
