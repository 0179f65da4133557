#pragma once

#include "app/surface_manager_base.h"
#include "game/game.h"

namespace game {

// Lays out the game's surfaces: the view over the whole window, the soft keys in its corners, and
// below them the strip of an advert, if there is one.
class SurfaceManager final : public SurfaceManagerBase {
  public:
    static void Setup();  // once, when the content can be read

    void AdjustSurfaceLayout() override;
    void Draw(Graphics& g) override;
    void DrawComponents(Graphics& g) override;

  private:
    SurfaceManager();
};

}  // namespace game
