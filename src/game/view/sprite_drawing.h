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
}  // namespace morvo

namespace game {

// Drawing of sprites on screens. Frame −1 is the current frame. Layer or picture −1 is that of the
// sprite. The scale is in percent.
struct SpriteOption {
    int frame = -1, layer = -1, picture = -1, scale = 100, anchor = kTopLeft;
    bool flip = false;
};
void DrawSprite(Graphics& g, ResourceManager& res, int sebId, float x, float y,
                const SpriteOption& option = {});
// … with all options as parameters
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

// A button: its sprite, its pressed look, and its touch area.
//
//     DrawTouchButton(g, com, CLOSE, x, y, {.kind = ID_KEYCLICK, .value = KEYID_SOFT2});
struct ButtonOption {
    int kind, value = 0;
    SpriteOption sprite = {};
    TouchOption touch = {};
    bool dark = false;     // looks disabled but can be tapped
    bool inWorld = false;  // in the picture of the world, which is enlarged later
    bool walks = false;    // … with somebody: the guide's balloon and other buttons come first
    Rect visible = {};     // part of a picture with transparent edges; empty: all of it
};
void DrawTouchButton(Graphics& g, ResourceManager& res, int sebId, int x, int y,
                     const ButtonOption& button);

// A speech balloon made of nine parts. Its tail is `edge` pixels to the right of x.
void DrawFukidashi(Graphics& g, int x, int y, int width, int height, int edge,
                   bool flipEdge = false);
void DrawFukidashi(Graphics& g, std::string_view text, int32_t color, int x, int y, int width,
                   int height, int edge, int textAnchor, bool flipEdge = false,
                   int textLeftMargin = 0);

// A figure of the set com_2 with another picture.
void DrawChara(Graphics& g, int x, int y, int sebId, int frame, int picture, int scale = 100);

// Some pictures pop out when a screen opens, or swing. There is a frame counter for each set.
void UpdateImageAnimations();
void ResetImageAnimation();

}  // namespace game
