#pragma once

#include <cstdint>
#include <string_view>

#include "game/game.h"
#include "graphics/anchor.h"

namespace morvo {
class Graphics;
class ResourceManager;
}  // namespace morvo

namespace game {

// Numbers from digit sprites: 0–9, commas, signs and the few unit characters that such a set has.
struct NumberOption {
    int anchor = kTopLeft, scale = 100, padding = 0;
    bool sign = true;  // a minus is shown
};
// Both answer the drawn width. The sprite set `seb` lies in the set com unless another is given.
int DrawNumImage(Graphics& g, std::string_view text, int seb, int x, int y,
                 const NumberOption& option = {});
int DrawNumImage(Graphics& g, int64_t value, int seb, int x, int y,
                 const NumberOption& option = {});
int DrawNumImage(Graphics& g, ResourceManager& res, std::string_view text, int seb, int x, int y,
                 const NumberOption& option = {});
int GetNumImageWidth(const ResourceManager& res, std::string_view text, int seb, int scale = 100,
                     int padding = 0);
int GetNumImageHeight(const ResourceManager& res, int seb, int scale = 100);

// An icon, then the number; answers the width of both.
int DrawNumImageWithHeader(Graphics& g, int headerSeb, int headerFrame, int64_t value, int seb,
                           int x, int y, int anchor, int scale = 100, int headerOffsetY = 0,
                           int padding = 0);
void DrawNumberCircle(Graphics& g, int x, int y, int number, int color,
                      int scale = 100);  // a badge
void DrawNumberCircleMini(Graphics& g, int x, int y, int number, int scale = 100);

// How long something still takes, on a small board with its middle there.
void DrawTimer(Graphics& g, int x, int y, int64_t seconds);

int GetFig(int64_t value);                   // digits
int GetFigNumber(int64_t value, int digit);  // the digit at that place, 1 is the last

}  // namespace game
