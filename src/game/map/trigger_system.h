#pragma once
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

    Subset* subset_ = nullptr;
};

}  // namespace game
