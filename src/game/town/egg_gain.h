#pragma once
#include <array>

#include "game/game.h"

namespace game {
class Entity;
struct ItemData;

// The effects of food on an egg. They reach the egg little by little, so the player sees it change.
struct EggGain {
    // TIME: seconds saved. From ATK on: parameters that decide which monster hatches.
    enum Key { EXP, TIME, ATK, DEF, AVR, SP, END };

    void Add(const ItemData& food, int count);
    bool IsEmpty() const { return amounts == decltype(amounts){}; }
    void Flow(Entity& egg);  // adds the share of one update to the egg

    std::array<int, END> amounts{};
};

}  // namespace game
