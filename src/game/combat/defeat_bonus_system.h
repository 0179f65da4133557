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

// Gives a reward for the first victory over each kind of monster, in any sort of fight. It reads
// the number of victories in the records of the monsters.
class DefeatBonusSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void OnBeforeSerialize() override { GiveBonuses(); }  // after loading only new victories count
    void AddPopup(int monsterId, std::string rewardText);

    void Saved(auto& io) {
        io.Count(sidePopup_);
        for (DefeatData_t& popup : sidePopup_) io(popup);
    }

  private:
    void GiveBonuses();

    int loopCounter_ = 0;
    List<int> defeatList_;          // victories by kind at the last check
    List<DefeatData_t> sidePopup_;  // only the first one is shown
};

}  // namespace game
