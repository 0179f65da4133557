#pragma once
#include <optional>
#include <vector>

#include "base/rect.h"
#include "game/screens/widgets/widget.h"

namespace morvo {
class Graphics;
}
namespace game {

// In a menu without a list, the arrow keys mark one of the buttons, and Return presses it
// (OnButton). They stand below each other.
class MarkedButton final : public Widget {
  public:
    using Widget::Widget;
    // Draws the frame of this button if it is marked. To be called for all of them, from the top.
    void Draw(morvo::Graphics& g, int button, const morvo::Rect& area, bool works = true);
    void Update() override;

  private:
    std::optional<int> marked_;
    std::vector<bool> works_;  // index: button
    int frame_ = 0;
};

}  // namespace game
