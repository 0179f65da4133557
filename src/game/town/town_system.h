#pragma once
#include <map>

#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Towns: their territory, rank, buildings and wounded.
class TownSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    bool IsTownTerritory(int xi, int yi) const;  // of any town
    // What a town hall or a building that widens the town brings with it.
    static Rect GetTownAreaExpansionRect(const Entity& chip);
    static int GetTownAreaExpansionRadius(const Entity& chip);

    Entity* currentTown() const { return currentTown_; }  // whom prices and stores concern
    int townsCount() const;
    void SelectNextTown() { TurnTown(1); }
    void SelectPrevTown() { TurnTown(-1); }

    void Saved(auto& io) { io(createdTownsNum_, currentTown_, woundeds_, buildings_); }

  private:
    void TurnTown(int step);

    int createdTownsNum_ = 0;
    Entity* currentTown_ = nullptr;
    std::map<int, Entities> woundeds_;   // by id of the town
    std::map<int, Entities> buildings_;  // by id of the town
};

}  // namespace game
