#pragma once
#include <vector>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;
struct EntityDestroyedEventArgs;

// Doors and gates are open while somebody is in the doorway or on the cell behind it.
class TriggerSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

  private:
    void OnCellChange(Entity* walker, int oldCellKey);
    void OnEntityDestroyed(const EntityDestroyedEventArgs& args);
    void Step(int fromCellKey, int toCellKey);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
    void UpdateDoor(Entity* entrance);
    void OnDoorwayChange(Entity*, int, void*) { FindDoorways(); }
    void FindDoorways();
    bool IsDoorway(int cellKey) const {
        return cellKey >= 0 && size_t(cellKey) < doorways_.size() && doorways_[size_t(cellKey)];
    }

    Subset* subset_ = nullptr;
    std::vector<bool> doorways_;  // index: cell key. Whether the subset has a member there
};

}  // namespace game
