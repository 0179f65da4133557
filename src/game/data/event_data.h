#pragma once
#include "game/data/base_data.h"

namespace game {

struct EventData : BaseData {
    // Columns
    bool onceLimit = false;
    Ints2 termScript, execScript;

    int execNum() const { return execNum_; }
    bool isExecuted() const { return execNum_ > 0; }
    void AddExeCount(int num);
    void SubExeCount(int num);  // only in the developer's build

    void NewGame() override { execNum_ = 0; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(execNum_);
    }

  private:
    int execNum_ = 0;
};

}  // namespace game
