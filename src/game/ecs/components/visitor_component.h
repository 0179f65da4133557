/*
 * Holds a visitor's id, flag bits and route of signposts, with small helpers to test and change
 * the flags.
 */
#pragma once
#include "game/ecs/entity.h"

namespace game {

struct VisitorComponent {
    enum Flag : int { FLAG_ADVENTURER = 1 };
    static constexpr const char* FLAG_NAMES[] = {"冒険者"};

    int id = 0;
    int flag = 0;
    Entities signboardRoute;  // signposts that were read

    bool Check(int bits) const { return flag & bits; }
    void On(int bits) { flag |= bits; }
    void Off(int bits) { flag &= ~bits; }
    bool isAdventurer() const { return Check(FLAG_ADVENTURER); }
    // The save has the route before the flags, unlike the declarations.
    void Saved(auto& io) { io(id, signboardRoute, flag); }
};

}  // namespace game
