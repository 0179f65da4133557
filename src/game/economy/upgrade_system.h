#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}

namespace game {

struct FinishedUpgrade {
    Entity* facility = nullptr;
    bool unlock = false, isTold = false;
};

// Level-ups, unlockings and the ranks of towns take their time. A kind of facility rises as one:
// one building of it carries the clock for all. Each town hall has its own.
class UpgradeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(Graphics& g) override;

    void StartUpgrade(Entity& facility);  // it has been paid
    void FinishUpgrade(Entity& facility);
    static int CalcSpeedUpCost(int remainingTimeSeconds);  // in diamonds

  private:
    void Carry(Entity& facility);
    void Celebrate();
    void OnButtonTouch(const TouchEvent& e, Entity* entity);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);

    Entities upgradingFacilities_;           // those that carry the clock
    std::vector<FinishedUpgrade> finished_;  // of which the player has not seen the result yet
    bool isHurried_ = false;                 // the player has paid for the last one
};

}  // namespace game
