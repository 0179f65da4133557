#pragma once
#include <array>

#include "game/view/game_view.h"

// What else can be asked of the game view.
namespace game {

// The region of that kind and value with that first key; null if there is none.
Ref<TouchComponent> GetComponent(int id, int value, int optionKey);
// Offset and size of a GameView::Texture, in game pixels
std::array<float, 4> GetImageRect(int texture);
// The form whose values GameView::Get and Set mean; null before there is one.
FormBase* GetTouchValueAccessor();

}  // namespace game
