#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Experience and the levels it brings.
class ExpSystem final : public BaseSystem,
                        public IInitSystem,
                        public IUpdateSystem,
                        public IPausable {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Pause(bool pauseStatus) override;
    void Serialize(SaveWriter& out) override;
    void Deserialize(SaveReader& in) override;

  private:
    void Saved(auto& io);

    std::map<int, Entities> expEntities_;  // who still has experience to take in, by parameter
};

}  // namespace game
