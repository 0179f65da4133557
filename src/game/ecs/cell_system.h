#pragma once
#include <functional>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Updates the cell of each moving entity after its position has changed. Also manages which things
// stand on which.
class CellSystem final : public BaseSystem {
  public:
    using CalcCell = Location (*)(int x, int z, int stepX, int stepZ);

    using BaseSystem::BaseSystem;

    CalcCell calcCell = [](int x, int z, int stepX, int stepZ) {  // the nearest cell
        return Location{(x + stepX / 2) / stepX, (z + stepZ / 2) / stepZ};
    };

    void Init(World& world) override;
    void Update(int frameCount) override;

    // Each returns false if there is nothing to do.
    static bool AddChild(Entity* parent, Entity* child);
    static bool RemoveChild(Entity* parent, Entity* child);
    static bool DestroyChild(Entity* parent, Entity* child);
    static void DestroyChildren(Entity* parent);
    // All things that stand on it, and the things on those, from top to bottom.
    static Entities SearchAllChildren(Entity* parent,
                                      const std::function<bool(Entity&)>& predicate = {});

  private:
    struct EntityAndKey {
        game::Entity* Entity;
        int Key;  // the old cell
    };
    Subset* subset_ = nullptr;
    MapComponent* map_ = nullptr;
    List<EntityAndKey> cellChangedEntities_;
};

}  // namespace game
