#pragma once
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// To the next town with KEY_RIGHT among the keys, else to the one before with KEY_LEFT.
bool SwitchTown(int keys);

struct TownArrows {
    bool shown = true;
    bool byKeys = false;  // left and right turn, too: where no list needs them
};

// At the top of full screens: the current town and what it has, between arrows to the other towns.
// Turning to another one calls OnTown.
class TownHeader final : public Widget {
  public:
    explicit TownHeader(SubForm& screen, TownArrows arrows = {})
        : Widget(screen), arrows_(arrows) {}
    void Draw(morvo::Graphics& g);
    void Update() override;
    bool OnTouch(const morvo::TouchEvent& e) override;

  private:
    void Turn(int keys);

    const TownArrows arrows_;
    int frame_ = 0;
};

}  // namespace game
