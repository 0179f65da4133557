#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "game/game.h"
#include "io/stream.h"

namespace game {
struct TeamMember;

// Another player whom one can fight: his team as he has sent it, and what a victory brings.
struct PvPUserData {
    int friendId = -1;  // below 1: nobody
    std::string name;
    int battleRank = 1;
    Bytes data;
    int win = 0, lose = 0;
    int rewardId = 0;  // of a treasure
    bool isValidReward = false;
    bool isRevengeAtk = false;                    // counts double
    int64_t townId = -1;                          // ours that is nearest, if he stands on the map
    std::shared_ptr<const TeamMember> dispTeam_;  // the same for all copies of this

    bool IsAlive() const { return friendId > 0; }
    void Clear() { *this = {}; }
};

}  // namespace game
