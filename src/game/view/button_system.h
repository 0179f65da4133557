#pragma once
#include "app/touch.h"
#include "base/list.h"
#include "base/rect.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;
struct ButtonOption;

// Buttons that are entities. They are on the screen or attached to something in the world. This
// system gets every touch of the world and sends `ButtonTouch`.
class ButtonSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // Buttons without an entity. They are drawn directly; a touch sends `ButtonTouch`, too.
    static void DrawButton(morvo::Graphics& g, int x, int y, int resId, int sebId,
                           ButtonOption button);
    // A button above something in the world. `args` are added to the options of its touch area. If
    // it is disabled, it is half transparent and cannot be touched.
    static void DrawGameButton(morvo::Graphics& g, int x, int y, int sebId, int frame, int buttonId,
                               bool enabled, const morvo::ShortList& args = {});
    static void DrawGameButton(morvo::Graphics& g, int x, int y, int sebId, int frame, int buttonId,
                               const Entity& over);
    static int GetClicked(const morvo::TouchEvent& event);  // the value of a button, or −1
    static Entity* GetEntityUnder(World& world, const morvo::TouchEvent& event);  // may be null

  private:
    void OnTouchEvent(const morvo::TouchEvent& event);
    void DrawButtons(morvo::Graphics& g, bool dynamic);

    Subset* subset_ = nullptr;
};

}  // namespace game
