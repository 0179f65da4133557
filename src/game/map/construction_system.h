#pragma once
#include <map>

#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;

// Building sites: finds builders for them, shows how far they are, and puts up what is done.
class ConstructionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;

    int GetConstructionCount() const;  // a building of several cells is one
    // One stroke of work. True: there is nothing left to do here.
    static bool ProgressConstruction(Entity* site, const Entity& worker);
    static void DetachWorker(Entity* site, Entity& worker);
    static void CompleteConstructionImmediately(Entity& site);  // with the next update
    void CompleteAll();

    void Saved(auto& io) { io(frame_); }

  private:
    void SearchAndConstruction();
    std::vector<Entity*> FindBuilders() const;
    void ShowProgress(Entity& site);
    void Complete(Entity& site);

    int frame_ = 0;
    Subset* sites_ = nullptr;
};

}  // namespace game
