#pragma once
#include "app/touch.h"
#include "game/ecs/system.h"

namespace game {
class Entity;
class Subset;
struct ButtonOption;

// Buttons that are entities: on the screen, or hanging on something in the world. Every touch of
// the world comes through here and goes on as `ButtonTouch`.
class ButtonSystem final : public BaseSystem {
  public:
    using BaseSystem::BaseSystem;

    void Init(World& world) override;
    bool NeedsUpdate(int frameCount) override;
    void Update(int frameCount) override;
    void Draw(morvo::Graphics& g) override;
    void DrawDynamic(morvo::Graphics& g) override;

    // Buttons that no entity stands behind: drawn where they are needed, heard as `ButtonTouch`.
    static void DrawButton(morvo::Graphics& g, int x, int y, int resId, int sebId,
                           ButtonOption button);
    // One over something in the world; `args` come along in the options of its region. Disabled it
    // is half transparent and deaf.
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
