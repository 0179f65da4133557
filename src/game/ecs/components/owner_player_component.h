#pragma once
#include <string>

#include "base/list.h"
#include "game/game.h"

namespace game {

// A character that another player has sent.
struct OwnerPlayerComponent {
    std::string friendId;  // the other player's number
    std::string name;
    int stayLife = 0;       // updates until it leaves
    List<int> equipLevels;  // index: slot

    void Saved(auto& io) {
        io(friendId, name, stayLife);
        io.Count(equipLevels);
        for (int& level : equipLevels) io(level);
    }
};

}  // namespace game
