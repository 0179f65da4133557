#pragma once

#include "app/surface_manager_base.h"
#include "game/game.h"

namespace game {

// Arranges the surfaces of the game. The view fills the window, with soft keys in its corners or in
// a strip below it (GamePad::Mode). Under that is the strip for an advertisement, if there is one.
class SurfaceManager final : public SurfaceManagerBase {
  public:
    static void Setup();  // once, after the content was opened

    void AdjustSurfaceLayout() override;
    void Draw(Graphics& g) override;
    void DrawComponents(Graphics& g) override;

    // For developers: limits the height of the view to that of the smallest screen.
    static void SetLayoutMode(bool on);
    static bool IsLayoutMode() { return layoutMode_; }

  private:
    SurfaceManager();

    static inline bool layoutMode_ = false;
};

}  // namespace game
