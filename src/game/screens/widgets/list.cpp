/*
 * Connects a scrolling list to its screen: ScrollList interprets each touch, and an opened element
 * is passed on through Select.
 */
#include "game/screens/widgets/list.h"

namespace game {

List::List(SubForm& screen, const Grid& grid)
    : Widget(screen), ScrollList(grid, 0, Widget::valueType_) {}

void List::Update() { ScrollList::Update(); }

bool List::OnTouch(const TouchEvent& e) {
    Touch touch = ScrollList::OnTouch(e);
    if (touch == Touch::Opened) Select();
    return touch != Touch::Elsewhere;
}

}  // namespace game
