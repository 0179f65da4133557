#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Experience and the levels it brings. `Award` puts it into the buffer of a parameter, from which
// it flows in, point by point.
class ExpSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    static int CalcGainExp(const Entity& e, int exp);    // with what skills add
    static void Award(Entity& e, int paramId, int exp);  // a gauge shows how it flows in
    // At once, with all levels that it brings; answers how many. Somebody who grows in potential
    // can rise further in all abilities.
    static int Learn(Entity& e, int paramId, int exp);
    static int64_t LearntOf(const Entity& e, int paramId);  // since the first level
    static bool IsParamMax(const Entity& e, int paramId);
    static int GetMaxPotentialUpCount();            // how often somebody can awaken
    static void ResidentGrowLevelLimit(Entity& e);  // … which lets him rise further
    static void LevelUp(Entity& entity, int paramId);

    void Saved(auto& io) { io(expEntities_); }

  private:
    void OnGetExp(Entity* entity, int paramId);

    std::map<int, Entities> expEntities_;  // who still has experience to take in, by parameter
};

}  // namespace game
