#pragma once
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// The buttons around the world.
class MenuSystem final : public BaseSystem,
                         public IInitSystem,
                         public IUpdateSystem,
                         public IDrawSystem,
                         public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    bool NeedsDraw() override;
    void Draw(morvo::Graphics& g) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    Entities menuList = Entities(7);  // the button of each row
    bool drawEnable = true;
    List<int8_t> menuNew_ = List<int8_t>(7, 1);  // rows that show the mark of news
};

}  // namespace game
