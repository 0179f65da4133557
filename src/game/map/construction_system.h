#pragma once
#include <vector>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Subset;
struct ConstructionComponent;
struct ItemData;

// Building sites: finds builders for them, shows how far they are, and puts up what is done.
class ConstructionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;  // the button that finishes all sites

    // For the most that may be at one time: a building of several cells is one, so is a plot.
    int GetConstructionCount() const;
    // One stroke of work. True: there is nothing left to do here.
    static bool ProgressConstruction(Entity* site, const Entity& worker);
    static void DetachWorker(Entity* site, Entity& worker);
    static void CompleteConstructionImmediately(Entity& site);  // with the next update
    void CompleteAll();
    static bool IsConstructionParent(const Entity& site);  // its first cell, which knows the work
    static int GetDefualtChipId();  // the turf that is left where a building stood
    // The first that nobody builds and that his town may build; null: there is none.
    Entity* SearchConstructionWithoutWorker(const Entity& worker) const;

    void Saved(auto& io) { io(frame_); }

  private:
    void SearchAndConstruction();
    std::vector<Entity*> FindBuilders() const;
    static void AttachWorker(Entity& site, Entity& worker);
    void ShowProgress(Entity& site);
    void Complete(Entity& site);
    void Restore(Entity& hall);
    int GroundBelow(const ConstructionComponent& work, morvo::Location cell) const;
    void OnButtonTouch(const morvo::TouchEvent& e, Entity* button);

    int frame_ = 0;
    Subset* sites_ = nullptr;
    ItemData* skipItem_ = nullptr;
};

}  // namespace game
