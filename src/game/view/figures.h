#pragma once
#include "game/game.h"
#include "game/view/human_resource_set.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;
struct JobData;
struct MonsterData;

// Drawing of people and monsters on screens. x, y is the position of their feet.
struct Pose {
    enum : int {  // sprites of the set chara, from behind
        STANDS = 0,
        WALKS = 8,
        WAITS = 12,
        LIES = 28,
        REJOICES = 36,
        CHEERS = 156,
        MOVES_HANDS = 184,
        RUNS = 196,
    };

    int seb = WAITS;
    int dir = 1;  // 1 and 2 face the viewer
    int frame = 0;
    int scale = 100;  // percent
    int animType = HumanResourceSet::TYPE_NORMAL;
    int weaponId = -1, shieldId = -1;  // for a figure without a name; −1: the one of its job
};
void DrawHuman(morvo::Graphics& g, const Entity& resident, int x, int y, const Pose& pose = {});
void DrawHuman(morvo::Graphics& g, const JobData& job, int gender, int x, int y,
               const Pose& pose = {});

struct MonsterPose {
    enum : int { GIANT = 4 };  // added to the sprite of a monster of the largest size

    int seb = 0;  // of the set monster
    int dir = 1, frame = 0, scale = 100;
    int layer = -1;  // −1: all
};
void DrawMonster(morvo::Graphics& g, const MonsterData& monster, int x, int y,
                 const MonsterPose& pose = {});
// A scale for each size, in percent of the small one. The largest size has its own sprites.
struct MonsterScales {
    int s = 100, m = 100, l = 100, xl = 100;
};
void DrawMonsterEx(morvo::Graphics& g, const MonsterData& monster, int x, int y, MonsterPose pose,
                   const MonsterScales& scales);
int GetMonsterHeight(const MonsterData& monster, const MonsterScales& scales);  // without its air

// A figure for events, by its number.
void DrawEventChara(morvo::Graphics& g, int x, int y, int figure, bool flipHorizontal = false);

// One frame of an effect with another picture. Draws nothing before the first and after the last
// frame.
void DrawEffectSeb(morvo::Graphics& g, int frame, int x, int y, int seb, int picture);
// Rays that turn behind a valuable thing.
void DrawFlash(morvo::Graphics& g, int x, int y, int frame, int scale = 100, int alpha = 96);

}  // namespace game
