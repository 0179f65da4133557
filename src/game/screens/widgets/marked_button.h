#pragma once
#include <optional>

#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// In a menu without a list, the arrow keys mark one of the buttons, and Return presses it
// (OnSelect).
class MarkedButton {
  public:
    void Update(int buttons);  // reads the keys; the buttons stand below each other
    std::optional<int> get() const { return marked_; }
    void Draw(morvo::Graphics& g, int button, const morvo::Rect& area) const;  // its frame

  private:
    std::optional<int> marked_;
    int frame_ = 0;
};

}  // namespace game
