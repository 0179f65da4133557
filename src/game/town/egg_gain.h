#pragma once
#include <array>

#include "game/game.h"

namespace game {
class Entity;
struct ItemData;

// What food does for an egg. It goes over little by little, so that the player sees it flow.
struct EggGain {
    enum Key { EXP, TIME, ATK, DEF, AVR, SP, END };  // seconds saved, and from ATK on its leanings

    void Add(const ItemData& food, int count);
    bool IsEmpty() const { return amounts == decltype(amounts){}; }
    void Flow(Entity& egg);  // the share of one update

    std::array<int, END> amounts{};
};

}  // namespace game
