#pragma once
#include <map>

#include "base/coordinate.h"
#include "base/ordered_set.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
struct ChangeMapChipEventArgs;
struct EntityDestroyedEventArgs;
struct TownArea;

// Everything on the land of each town that people can gather: trees and other plants, and free
// ground that gives a material.
class TownNatureSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;
    using Natures = morvo::OrderedSet<Entity*>;

    void Init(World& world) override;

    const Natures& EnumerateNaturesInTown(const Entity* town) const;
    bool AddNature(int townId, Entity* e);
    bool RemoveNature(int townId, Entity* e);
    static bool CanAddNature(const Entity* e);
    void AddNaturesInRect(int townId, const morvo::Rect& cells);
    void RemoveNaturesInRect(int townId, const morvo::Rect& cells);

  private:
    void AddNaturesOf(const Entity& town);
    void OnAddTownArea(const TownArea& area);
    void OnRemoveTownArea(const TownArea& area);
    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnChangeMapChips(const morvo::List<ChangeMapChipEventArgs>& changes);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructedMapChips(const morvo::List<morvo::Location>& cells);
    void OnGrowNature(Entity* nature);
    void OnEntityDestroyed(const EntityDestroyedEventArgs& args);

    std::map<int, Natures> townNatureTable_;  // by id of the town
};

}  // namespace game
