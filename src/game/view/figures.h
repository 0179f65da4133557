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

// People and monsters as screens show them, standing at x, y.
struct Pose {
    enum : int {
        WALKS = 8,
        WAITS = 12,
        LIES = 28,
        CHEERS = 156
    };  // sprites of the set chara, seen from behind

    int seb = WAITS;
    int dir = 1;  // 1 and 2 look at the viewer
    int frame = 0;
    int scale = 100;  // percent
    int animType = HumanResourceSet::TYPE_NORMAL;
    int weaponId = -1, shieldId = -1;  // of a figure without a name; −1: what its job carries
};
void DrawHuman(morvo::Graphics& g, const Entity& resident, int x, int y, const Pose& pose = {});
void DrawHuman(morvo::Graphics& g, const JobData& job, int gender, int x, int y,
               const Pose& pose = {});

struct MonsterPose {
    int seb = 0;  // of the set monster
    int dir = 1, frame = 0, scale = 100;
    int layer = -1;  // −1: all
};
void DrawMonster(morvo::Graphics& g, const MonsterData& monster, int x, int y,
                 const MonsterPose& pose = {});
// Each size at a scale of its own, in percent of the small one's; giants have other sprites.
struct MonsterScales {
    int s = 100, m = 100, l = 100, xl = 100;
};
void DrawMonsterEx(morvo::Graphics& g, const MonsterData& monster, int x, int y, MonsterPose pose,
                   const MonsterScales& scales);

// One of the figures that events show, by number.
void DrawEventChara(morvo::Graphics& g, int x, int y, int figure, bool flipHorizontal = false);

// A frame of an effect with a picture of its own; nothing before its first and after its last.
void DrawEffectSeb(morvo::Graphics& g, int frame, int x, int y, int seb, int picture);
// Rays that turn behind something precious.
void DrawFlash(morvo::Graphics& g, int x, int y, int frame, int scale = 100, int alpha = 96);

}  // namespace game
