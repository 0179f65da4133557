#pragma once
#include <functional>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Piles: entities that stand for several, with their number beside them.
class StockSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void DrawDynamic(Graphics& g) override;

    // What has no room stays in `from`. True: all of it is there, and `from` is gone.
    static bool PushStock(Entity& from, Entity* to);
    // So many of a pile as an entity of their own, made by `clone`, or the pile itself if nothing
    // would be left of it.
    static Entity* PopStock(Entity* pile, int num, const std::function<Entity*(int)>& clone);

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
