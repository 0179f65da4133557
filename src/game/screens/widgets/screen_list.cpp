/*
 * Connects a scrolling list to a screen: ScrollList judges each touch, and one that opens an
 * element leads to Select.
 */
#include "game/screens/widgets/screen_list.h"

namespace game {

ScreenList::ScreenList(SubForm& screen, const Grid& grid)
    : Widget(screen), ScrollList(grid, 0, Widget::valueType_) {}

void ScreenList::Update() { ScrollList::Update(); }

bool ScreenList::OnTouch(const TouchEvent& e) {
    Touch touch = ScrollList::OnTouch(e);
    if (touch == Touch::Opened) Select();
    return touch != Touch::Elsewhere;
}

}  // namespace game
