#pragma once
#include <functional>

#include "game/ecs/entity.h"
#include "game/ecs/system.h"

namespace game {
class Subset;

// Effects in front of the world: numbers, level-ups, gains. `World::CreateEffect` makes them.
// Effects with a depth are drawn by the renderer of the world.
class EffectSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    void Update(int frameCount) override;
    void DrawDynamic(morvo::Graphics& g) override;

    Entities SearchEffects(const Entity* parent) const;
    void RemoveEffects(const Entity* parent);

    static void DrawLevelUpEffect(morvo::Graphics& g, int x, int y, int frame, int paramId,
                                  int newLevel);
    // Centred at x; it disappears after 40 frames.
    static void DrawIconAndNum(morvo::Graphics& g, int x, int y, int num, int effectFrame,
                               const std::function<void(int x, int y)>& drawIcon);

  private:
    Subset* subset_ = nullptr;
};

}  // namespace game
