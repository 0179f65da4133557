#pragma once
#include <map>
#include <ranges>
#include <unordered_set>

#include "base/coordinate.h"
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

    void Init(World& world) override;

    // In the order in which they came.
    auto EnumerateNaturesInTown(const Entity* town) const {
        return std::views::transform(NaturesOf(town).list, &Nature::entity);
    }
    // The first of several equally near; null: none within reach.
    Entity* FindNearest(const Entity* town, morvo::Location to, int reach) const;
    bool AddNature(int townId, Entity* e);
    bool RemoveNature(int townId, Entity* e);
    static bool CanAddNature(const Entity* e);
    void AddNaturesInRect(int townId, const morvo::Rect& cells);
    void RemoveNaturesInRect(int townId, const morvo::Rect& cells);

  private:
    struct Nature {
        Entity* entity;
        morvo::Location at;
    };
    struct Natures {
        List<Nature> list;
        std::unordered_set<const Entity*> known;

        void Add(Entity& entity);
        bool Remove(const Entity* entity);
    };
    const Natures& NaturesOf(const Entity* town) const;
    void AddNaturesOf(const Entity& town);
    void OnAddTownArea(const TownArea& area);
    void OnRemoveTownArea(const TownArea& area);
    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnChangeMapChips(const morvo::List<ChangeMapChipEventArgs>& changes);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructedMapChips(const morvo::List<morvo::Location>& cells);
    void OnToTerritory(Entity* ground);
    void OnGrowNature(Entity* nature);
    void OnEntityDestroyed(const EntityDestroyedEventArgs& args);

    std::map<int, Natures> townNatureTable_;  // by id of the town
};

}  // namespace game
