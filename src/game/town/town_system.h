#pragma once
#include <map>

#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

struct TownArea;

// Towns: their territory, rank, buildings and wounded.
class TownSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void OnEnabled() override;

    // The first town, by age, that owns a cell; null: nobody does.
    Entity* SearchTown(int xi, int yi) const;
    bool IsTownTerritory(int xi, int yi) const { return SearchTown(xi, yi); }
    // Whether another building than a town hall has brought that cell.
    bool ContainsExpansionChip(int xi, int yi) const;
    // What a store holds counts for the realm, or for its town. False: it counts already, or for
    // nobody.
    static bool AddWarehouseToOstrelOrTownParam(Entity& warehouse, Entity* town);
    void AddBuilding(int townId, Entity* building) { buildings_[townId].push_back(building); }
    // What a town hall or a building that widens the town brings with it.
    static Rect GetTownAreaExpansionRect(const Entity& chip);
    static int GetTownAreaExpansionRadius(const Entity& chip);

    Entity* currentTown() const { return currentTown_; }  // whom prices and stores concern
    void SetCurrentTown(Entity* town) { currentTown_ = town; }
    int townsCount() const;
    void SelectNextTown() { TurnTown(1); }
    void SelectPrevTown() { TurnTown(-1); }

    void Saved(auto& io) { io(createdTownsNum_, currentTown_, woundeds_, buildings_); }

  private:
    void TurnTown(int step);
    void OnPlaceMapChips(const Entities& chips);
    void OnAddTownArea(const TownArea& area);
    void OnTownCreate(Entity* town) { currentTown_ = town; }
    void Found(Entity& hall, Rect land);

    int createdTownsNum_ = 0;
    Entity* currentTown_ = nullptr;
    std::map<int, Entities> woundeds_;   // by id of the town
    std::map<int, Entities> buildings_;  // by id of the town
};

}  // namespace game
