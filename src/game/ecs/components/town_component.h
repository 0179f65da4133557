#pragma once
#include <string>

#include "game/ecs/entity.h"

namespace game {

struct TownComponent {
    enum Flag : int { FLAG_TODAY_ATTACK_NOTICED = 1 };

    int id = 0;                                 // starts at 1; never used again
    int xi = 0, yi = 0, width = 0, height = 0;  // the original area; the land has grown since
    Entity* townhall = nullptr;
    Entities territoryChips;  // buildings that bring land; the town hall is the first
    std::string name;
    int lossCount = 0;  // how often the town hall was destroyed
    int flag = 0;

    bool Check(int bits) const { return flag & bits; }
    void BitOn(int bits) { flag |= bits; }
    void BitOff(int bits) { flag &= ~bits; }
    void Saved(auto& io) {
        io(id, xi, yi, width, height, townhall, territoryChips, name, lossCount, flag);
    }
};

}  // namespace game
