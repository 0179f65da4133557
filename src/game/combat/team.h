#pragma once
#include "game/ecs/entity.h"

namespace game {

// One side of a fight. Its leader need not be among those who fight.
struct TeamMember {
    Entity* Leader = nullptr;
    game::Entities Entities;
};
struct Team {
    int Id = 0;
    TeamMember Member;
};

}  // namespace game
