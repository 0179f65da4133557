/*
 * Two plain parameter bundles, one for a new human and one for a new monster; a caller sets just
 * the fields that differ from the defaults.
 */
#pragma once
#include "game/ecs/spot.h"

namespace game {
class Entity;

struct NewHuman {
    int job = 0;
    Spot at;
    int gender = 0;
    int flag = 0;
    Entity* town = nullptr;  // its rank decides the abilities of newcomers
    bool isDraft = false;
    bool isAdventurer = false;
    int level = -1;
    bool isAlly = true;
};

struct NewMonster {
    int id = 0;
    Spot at;
    int dir = 0;
    int rank = 1;
    int level = 1;
    int maxLevel = 0;
    int flag = 0;
    bool isDraft = false;
};

}  // namespace game
