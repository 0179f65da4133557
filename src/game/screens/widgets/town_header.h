#pragma once
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {
class Entity;

// Changes to the next town if `keys` contains KEY_RIGHT, or to the previous one with KEY_LEFT.
bool SwitchTown(int keys);

struct TownArrows {
    bool shown = true;
    bool byKeys = false;  // the arrow keys work, too
};

// The head of full screens: the current town and its amounts, between arrows to the other towns. A
// change of the town calls OnTown.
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
    const Entity* shown_ = nullptr;  // a screen that was opened from this one may change the town
};

}  // namespace game
