#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct EggData;
struct MonsterData;

// Drawing of monsters and eggs in cells and boxes of screens.
void DrawMonsterStarRank(morvo::Graphics& g, int x, int y, int rank, int scale = 100);

struct MonsterView {
    int frame = 0, dir = 1;
    int light = 255;  // 0: a black shadow
};
// Draws a monster with its feet at x, y, clipped to the window. The largest kinds are drawn at half
// size.
void DrawMonsterIn(morvo::Graphics& g, const morvo::Rect& window, const MonsterData& monster, int x,
                   int y, const MonsterView& view = {});
// The monster in front of the building in which it lives, 90 × 120 pixels.
void DrawMonsterBox(morvo::Graphics& g, int x, int y, const Entity& monster, int frame);
// One line with the level ("3/10"), the progress in it, and the experience.
void DrawMonsterLvAndExpGauge(morvo::Graphics& g, int x, int y, const Entity& monster, int anchor);

struct EggView {
    int frame = 0;  // 1: broken
    bool grass = false;
    int scale = 100, offsetX = 0, offsetY = 0;
};
void DrawEggMaterial(morvo::Graphics& g, int x, int y, const EggData& egg,
                     const EggView& view = {});

}  // namespace game
