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

// Monsters and eggs in the cells and boxes of screens.
void DrawMonsterStarRank(morvo::Graphics& g, int x, int y, int rank, int scale = 100);

struct MonsterView {
    int frame = 0, dir = 1;
    int light = 255;  // 0: a black shadow
};
// Standing at x, y, and cut off where its window ends; the largest kinds at half their size.
void DrawMonsterIn(morvo::Graphics& g, const morvo::Rect& window, const MonsterData& monster, int x,
                   int y, const MonsterView& view = {});
// In front of the building where it lives, 90 by 120.
void DrawMonsterBox(morvo::Graphics& g, int x, int y, const Entity& monster, int frame);
// "3/10", how much of its level it has, and its experience, on one line.
void DrawMonsterLvAndExpGauge(morvo::Graphics& g, int x, int y, const Entity& monster, int anchor);

struct EggView {
    int frame = 0;  // 1: broken open
    bool grass = false;
    int scale = 100, offsetX = 0, offsetY = 0;
};
void DrawEggMaterial(morvo::Graphics& g, int x, int y, const EggData& egg,
                     const EggView& view = {});

}  // namespace game
