#pragma once
#include "game/screens/widgets/widget.h"
#include "game/view/scroll_list.h"

namespace game {

// A list of a screen. Whoever taps an element or presses the select key on it arrives in OnSelect,
// where chosen() tells which one it is.
class List final : public Widget, public ScrollList {
  public:
    List(SubForm& screen, const Grid& grid);
    void Update() override;
    bool OnTouch(const TouchEvent& e) override;
};

}  // namespace game
