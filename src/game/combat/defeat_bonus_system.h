#pragma once
#include <string>

#include "base/list.h"
#include "game/ecs/system.h"

namespace game {

struct DefeatData_t {
    int frame = 0;  // how long it has been shown
    int monsterId = 0;
    std::string rewardText;

    void Saved(auto& io) { io(frame, monsterId, rewardText); }
};

// Edit mode: the bonus for beaten monsters.
class DefeatBonusSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Saved(auto& io) {
        io.Count(sidePopup_);
        for (DefeatData_t& popup : sidePopup_) io(popup);
    }

  private:
    List<DefeatData_t> sidePopup_;  // the first is shown
};

}  // namespace game
