#pragma once
#include "game/data/base_data.h"

namespace game {

struct TutorialData : BaseData {
    enum TargetType : int { TARGET_TYPE_NONE, TARGET_TYPE_MENU };

    // Columns
    Texts explains;
    Ints2 startTermScript, endTermScript, firstTouchScript, everyTouchScript;
    int targetType = 0, targetValue = 0;

    bool isEnd() const { return end_; }
    int touchCount() const { return touchCount_; }
    bool isFirstTouch() const { return touchCount_ == 0; }
    // Without a town hall no other step can follow, so the player cannot close the first one.
    bool canBeClosed() const { return id > 0 && !isFirstTouch(); }
    const std::string& firstExplain() const { return explains[0]; }
    const std::string& everyExplain() const { return explains[1]; }
    void Done() { end_ = true; }
    int AddOneTouchCount() { return ++touchCount_; }

    void NewGame() override { end_ = false; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(end_, touchCount_);
    }

  private:
    bool end_ = false;
    int touchCount_ = 0;
};

}  // namespace game
