#pragma once
#include "game/game.h"

namespace game {

// A place in a line before a counter. All who name the same cell stand in one line.
struct QueueComponent {
    int targetType_ = 0, targetXi_ = 0, targetYi_ = 0, targetModelId_ = 0;  // only kept
    int queueModelId_ = 0;
    int queueType_ = 0;
    int queueXi_ = 0, queueYi_ = 0;  // the counter
    int queueDirection_ = -1;
    int queueIndex_ = -1;  // 0 at the head
    bool queueing_ = false;
    int queueWiatFrame_ = 0;  // patience left; −1 for ever

    void Saved(auto& io) {
        io(targetType_, targetXi_, targetYi_, targetModelId_, queueModelId_, queueType_, queueXi_,
           queueYi_, queueDirection_, queueIndex_, queueing_, queueWiatFrame_);
    }
};

}  // namespace game
