#pragma once
#include <array>

#include "game/view/game_view.h"

// Less common functions of the game view.
namespace game {

// Draws a part of a picture and registers it as a touch area.
TouchComponent* AddTouch(Graphics& g, int id, const Ref<morvo::Image>& image, int x, int y, int u,
                         int v, int w, int h, int value = 0, const TouchOption& option = {});
// For a sprite in the world, see GameView::AddTouchDelay.
void AddTouchDelay(Graphics& g, int id, int x, int y, const Seb& seb, int frame, int value,
                   const TouchOption& option = {});
// The touch area with this kind, value and first option key, or null.
Ref<TouchComponent> GetComponent(int id, int value, int optionKey);
// Offset and size of a GameView::Texture, in game pixels
std::array<float, 4> GetImageRect(int texture);
// The form whose values GameView::Get and Set use; null before there is one.
FormBase* GetTouchValueAccessor();
// … and the same for another form
int Get(FormBase& form, int type);
void Set(FormBase& form, int value, const TouchComponent* region);
void Set(FormBase& form, int type, int number, const TouchComponent* region);

}  // namespace game
