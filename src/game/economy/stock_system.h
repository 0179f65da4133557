#pragma once
#include <functional>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Piles: one entity stands for several equal things, and their number is drawn beside it.
class StockSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void DrawDynamic(Graphics& g) override;

    // Adds one pile to another. What does not fit stays in `from`. True: everything fitted, and
    // `from` is gone.
    static bool PushStock(Entity& from, Entity* to);
    // Takes `num` pieces off a pile as an entity of their own, made by `clone`. If nothing would be
    // left, it returns the pile itself.
    static Entity* PopStock(Entity* pile, int num, const std::function<Entity*(int)>& clone);

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
