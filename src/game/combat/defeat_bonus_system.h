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
class DefeatBonusSystem final : public BasePauseSystem,
                                public IInitSystem,
                                public IUpdateSystem,
                                public IDrawSystem,
                                public IDynamicDrawSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    bool NeedsDrawDynamic() override;
    void DrawDynamic(morvo::Graphics& g) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    List<DefeatData_t> sidePopup_;  // the first is shown
};

}  // namespace game
