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

// Numbers made of digit sprites: 0–9, commas, signs and the few letters for units that a set has.
struct NumberOption {
    int anchor = kTopLeft, scale = 100, padding = 0;
    bool sign = true;  // shows a minus sign
};
// Both return the drawn width. `seb` is a sprite of the set com, unless another set is given.
int DrawNumImage(Graphics& g, std::string_view text, int seb, int x, int y,
                 const NumberOption& option = {});
int DrawNumImage(Graphics& g, int64_t value, int seb, int x, int y,
                 const NumberOption& option = {});
int DrawNumImage(Graphics& g, ResourceManager& res, std::string_view text, int seb, int x, int y,
                 const NumberOption& option = {});
int GetNumImageWidth(const ResourceManager& res, std::string_view text, int seb, int scale = 100,
                     int padding = 0);
int GetNumImageHeight(const ResourceManager& res, int seb, int scale = 100);

// An icon, then the number. Returns the width of both.
int DrawNumImageWithHeader(Graphics& g, int headerSeb, int headerFrame, int64_t value, int seb,
                           int x, int y, int anchor, int scale = 100, int headerOffsetY = 0,
                           int padding = 0);
void DrawNumberCircle(Graphics& g, int x, int y, int number, int color,
                      int scale = 100);  // a badge
void DrawNumberCircleMini(Graphics& g, int x, int y, int number, int scale = 100);

// The remaining time of something, on a small board that is centred there.
void DrawTimer(Graphics& g, int x, int y, int64_t seconds);

int GetFig(int64_t value);                   // number of digits
int GetFigNumber(int64_t value, int digit);  // one digit of the value; 1 is the last

}  // namespace game
