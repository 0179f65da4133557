#pragma once
#include <map>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Experience and levels. `Award` puts experience into the buffer of a parameter. From there it
// moves into the parameter, some points in each update.
class ExpSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    static int CalcGainExp(const Entity& e, int exp);    // adds the bonus of skills, whole points
    static void Award(Entity& e, int paramId, int exp);  // shows a gauge while it is added
    // Adds it at once and raises the level. Returns how many levels it brought. With each level of
    // Potential all other abilities can rise further.
    static int Learn(Entity& e, int paramId, int exp);
    static int64_t LearntOf(const Entity& e, int paramId);     // since the first level
    static int64_t LeftToLearn(const Entity& e, int paramId);  // until the highest level
    static bool IsParamMax(const Entity& e, int paramId);
    static int GetMaxPotentialUpCount();            // how often a person can awaken
    static void ResidentGrowLevelLimit(Entity& e);  // … and get a higher limit for the level
    static void LevelUp(Entity& entity, int paramId);

    void Saved(auto& io) { io(expEntities_); }

  private:
    void OnGetExp(Entity* entity, int paramId);

    std::map<int, Entities> expEntities_;  // characters with experience in the buffer, by parameter
};

}  // namespace game
