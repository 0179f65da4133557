#pragma once
#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "game/data/treasure_info.h"
#include "game/game.h"
#include "io/stream.h"

namespace game {
struct TeamMember;

// Another player as an opponent: the team that this player has sent, and the reward for a victory.
struct PvPUserData {
    int friendId = -1;  // below 1: nobody
    std::string name;
    int battleRank = 1;
    Bytes data;
    int win = 0, lose = 0;
    int rewardId = 0;                                 // id of a treasure
    std::optional<std::deque<TreasureResult>> prize;  // its contents; no value: not drawn yet
    bool isValidReward = false;
    bool isRevengeAtk = false;                    // counts double
    int64_t townId = -1;                          // the nearest town, for the opponent on the map
    std::shared_ptr<const TeamMember> dispTeam_;  // shared by all copies

    bool IsAlive() const { return friendId > 0; }
    void Clear() { *this = {}; }
};

}  // namespace game
