#pragma once
#include <span>

#include "game/ecs/system.h"

namespace morvo {
struct TouchEvent;
}
namespace game {
class Entity;

// Buttons of a small menu in the world. Pressing any other button closes it.
class SubMenuSystem final : public BasePauseSystem {
  public:
    using BasePauseSystem::BasePauseSystem;

    void Init(World& world) override;

    static void ShowSubMenu(World& world, int x, int y, std::span<const int> subMenuIds,
                            Entity* parent);
    void DestroyAllSubMenus();

  private:
    void OnButtonTouch(const morvo::TouchEvent& event, Entity* button);
};

}  // namespace game
