#pragma once
#include "game/game.h"

namespace game {

// A place in a queue in front of a counter. People with the same cell are in the same queue.
struct QueueComponent {
    int targetType_ = 0, targetXi_ = 0, targetYi_ = 0, targetModelId_ = 0;  // saved but not used
    int queueModelId_ = 0;
    int queueType_ = 0;
    int queueXi_ = 0, queueYi_ = 0;  // the counter
    int queueDirection_ = -1;
    int queueIndex_ = -1;  // 0: at the front
    bool queueing_ = false;
    int queueWiatFrame_ = 0;  // updates until the person gives up; −1: never

    void Saved(auto& io) {
        io(targetType_, targetXi_, targetYi_, targetModelId_, queueModelId_, queueType_, queueXi_,
           queueYi_, queueDirection_, queueIndex_, queueing_, queueWiatFrame_);
    }
};

}  // namespace game
