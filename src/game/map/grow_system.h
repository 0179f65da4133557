#pragma once
#include <array>

#include "base/coordinate.h"
#include "base/rect.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct ChangeMapChipEventArgs;

// Trees and other plants that grow on the free land of the realm, up to a share of the land that
// rises with the realm. Also fields that ripen.
class GrowSystem final : public BaseIntervalSystem {
  public:
    using BaseIntervalSystem::BaseIntervalSystem;

    static constexpr int MAX_RATE = 40;
    static constexpr int GROUPS = 7;
    static const int NATURE_GROWABLE_CATEGORIES[GROUPS];

    void Init(World& world) override;
    int interval() const override { return 80; }
    void Update(int frameCount) override;
    // Covers the land of a new realm with plants, except for one glade.
    void GrowUp(const Rect& glade);

    // `group` is the position of a category in the list above. Rates are in percent.
    int GetAllChipNum(int group) const { return int(allChipLists_[group].size()); }
    int GetTerritoryChipNum(int group) const { return int(territoryChipLists_[group].size()); }
    int GetTerritoryEmptyChipNum(int group) const {
        return int(territoryEmptyChipLists_[group].size());
    }
    const Entities& GetTerritoryEmptyChips(int group) const {
        return territoryEmptyChipLists_[group];
    }
    int GetTerritoryPlacedChipNum(int group) const {
        return int(territoryPlacedChipLists_[group].size());
    }
    int GetTerritoryPlacedRate(int group) const;
    int GetTerritoryMaxPlacableRate(int group) const;
    int GetTerritoryMaxPlacableChipNum(int group) const;

    void Saved(auto& io) { io(frame_, farmFrame_); }

  private:
    void RipenFarms();
    void FindFelled();
    void Grow(int group);

    void OnChangeMapChip(const ChangeMapChipEventArgs& change);
    void OnChangeMapChips(const List<ChangeMapChipEventArgs>& changes);
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructedMapChips(const List<Vector2D<int>>& range);
    void OnToTerritory(Entity* chip);

    int farmFrame_ = 0;  // fields ripen with every fifth update
    Subset* subset_ = nullptr;
    // All rebuilt when the world begins.
    std::array<Entities, GROUPS> allChipLists_, territoryChipLists_;
    std::array<Entities, GROUPS> territoryEmptyChipLists_, territoryPlacedChipLists_;
};

}  // namespace game
