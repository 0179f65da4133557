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

// Level-ups, unlocking and new ranks of towns take time. All facilities of one kind are upgraded
// together: one building stores the end time for all of them. Each town hall has its own.
class UpgradeSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(Graphics& g) override;

    void StartUpgrade(Entity& facility);  // after the payment
    void FinishUpgrade(Entity& facility);
    bool ShowsTimer(const Entity& facility) const;
    static int CalcSpeedUpCost(int remainingTimeSeconds);  // in diamonds

  private:
    void Carry(Entity& facility);
    void Celebrate();
    void OnButtonTouch(const TouchEvent& e, Entity* entity);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);

    Entities upgradingFacilities_;           // those that store an end time
    std::vector<FinishedUpgrade> finished_;  // the player has not seen these results yet
    bool isHurried_ = false;                 // the player has paid to end the last one
};

}  // namespace game
