#pragma once
#include <functional>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {

// Areas of several chips, for instance pastures and stores. A block begins in a town and grows with
// each chip of its kind that is built beside it. Blocks never merge or split.
class BlockSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;

    Entity* SearchSameAreaAdjacentTo(const Entity& chip) const;
    Entity* SearchBlockContains(const Entity* chip) const;
    Entities SearchBlocks(const std::function<bool(const Entity&)>& predicate) const;
    Entities SearchBlocks(int townId, int mapChipType) const;
    Entities SearchBlocksByCategory(int townId, int mapChipCategory) const;

  private:
    void OnPlaceMapChips(const Entities& chips);
    void OnDestructMapChips(const Entities& chips, bool byAttack);
};

}  // namespace game
