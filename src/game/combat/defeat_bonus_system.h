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

// A reward for each kind of monster that is beaten for the first time, wherever that was: the
// monsters' records count.
class DefeatBonusSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void OnBeforeSerialize() override { GiveBonuses(); }  // a loaded realm looks at none again
    void AddPopup(int monsterId, std::string rewardText);

    void Saved(auto& io) {
        io.Count(sidePopup_);
        for (DefeatData_t& popup : sidePopup_) io(popup);
    }

  private:
    void GiveBonuses();

    int loopCounter_ = 0;
    List<int> defeatList_;          // how often each kind was beaten when we last looked
    List<DefeatData_t> sidePopup_;  // the first is shown
};

}  // namespace game
