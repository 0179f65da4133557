#pragma once
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// At the top of full screens: the current town and what it has, between arrows to the other towns.
// Whoever turns to another one arrives in OnTown.
class TownHeader final : public Widget {
  public:
    explicit TownHeader(SubForm& screen, bool townSwitch = true)
        : Widget(screen), townSwitch_(townSwitch) {}
    void Draw(morvo::Graphics& g);
    void Update() override { frame_++; }
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    bool townSwitch_;  // there are arrows at all
    int frame_ = 0;
};

}  // namespace game
