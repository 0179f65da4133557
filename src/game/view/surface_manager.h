#pragma once

#include "app/surface_manager_base.h"
#include "game/game.h"

namespace game {

// Lays out the game's surfaces: the view over the whole window with the soft keys in its corners,
// or above a strip for them (GamePad::Mode), and below them the strip of an advert, if there is
// one.
class SurfaceManager final : public SurfaceManagerBase {
  public:
    static void Setup();  // once, when the content can be read

    void AdjustSurfaceLayout() override;
    void Draw(Graphics& g) override;
    void DrawComponents(Graphics& g) override;

    // For developers: the view is no higher than on the smallest screen.
    static void SetLayoutMode(bool on);
    static bool IsLayoutMode() { return layoutMode_; }

  private:
    SurfaceManager();

    static inline bool layoutMode_ = false;
};

}  // namespace game
