#pragma once
#include <functional>

#include "base/coordinate.h"
#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Keeps the cell of everything that moves in step with its position, and knows what stands on what.
class CellSystem final : public BaseSystem {
  public:
    using CalcCell = Location (*)(int x, int z, int stepX, int stepZ);

    using BaseSystem::BaseSystem;

    CalcCell calcCell = [](int x, int z, int stepX, int stepZ) {  // the nearest cell
        return Location{(x + stepX / 2) / stepX, (z + stepZ / 2) / stepZ};
    };

    void Init(World& world) override;
    void Update(int frameCount) override;

    // Each answers false where there is nothing to do.
    static bool AddChild(Entity* parent, Entity* child);
    static bool RemoveChild(Entity* parent, Entity* child);
    static bool DestroyChild(Entity* parent, Entity* child);
    static void DestroyChildren(Entity* parent);
    // What stands on it, and on that, from the top down.
    static Entities SearchAllChildren(Entity* parent,
                                      const std::function<bool(Entity&)>& predicate = {});

  private:
    struct EntityAndKey {
        game::Entity* Entity;
        int Key;  // the cell it has left
    };
    Subset* subset_ = nullptr;
    MapComponent* map_ = nullptr;
    List<EntityAndKey> cellChangedEntities_;
};

}  // namespace game
