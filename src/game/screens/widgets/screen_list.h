#pragma once
#include "game/screens/sub_form.h"
#include "game/screens/widgets/widget.h"
#include "game/view/scroll_list.h"

namespace game {

// A list of a screen. A tap on an element or the select key calls OnSelect; chosen() returns the
// element.
class ScreenList final : public Widget, public ScrollList {
  public:
    ScreenList(SubForm& screen, const Grid& grid);
    void Update() override;
    bool OnTouch(const TouchEvent& e) override;
};

}  // namespace game
