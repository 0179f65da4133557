#pragma once
#include <vector>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Subset;
struct ConstructionComponent;
struct Cost;
struct ItemData;
struct MapChipData;

// Building sites: finds builders for them, shows their progress, and places the finished buildings.
class ConstructionSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;  // the button that finishes all sites
    morvo::Rect GetSkipButton() const;       // its place on the screen; empty: it is not shown

    // For the limit of sites at one time. A building of several cells counts once, and so does a
    // plot.
    int GetConstructionCount() const;
    // One step of work. True: the site is finished.
    static bool ProgressConstruction(Entity* site, const Entity& worker);
    static void DetachWorker(Entity* site, Entity& worker);
    static void CompleteConstructionImmediately(Entity& site);  // in the next update
    void CompleteAll();
    // Moves chests and goods away from a building, since they would hang on its wall.
    static void PushAside(World& world, const morvo::Rect& area);
    static bool IsConstructionParent(const Entity& site);  // the first cell, which stores the data
    static int GetDefualtChipId();                         // the ground under a removed building
    // The site of something that the player can call off, also what people rebuild after a raid.
    // Null: there is none on this cell, or it is part of a house (LandSystem::FindHouseSite).
    static Entity* FindOrder(const Entity* chip);
    static void CallOff(Entity& order);                     // the current town gets the price
    static std::vector<Cost> PriceOf(const Entity& order);  // nothing for what is rebuilt
    // What will stand there, if it is such a site; else what stands there.
    static const MapChipData& KindOf(const Entity& chip);
    static std::string NameOf(const Entity& chip);  // of the house, if people build one there
    // The first site without a builder on which the town of this worker may build. Null: there is
    // none.
    Entity* SearchConstructionWithoutWorker(const Entity& worker) const;
    void TellAbout(const Entity& site);  // when the player touches it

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
    void OnPlaceMapChips(const Entities& chips);

    int frame_ = 0;
    Subset* sites_ = nullptr;
    ItemData* skipItem_ = nullptr;
};

}  // namespace game
