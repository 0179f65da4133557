#pragma once
#include "base/rect.h"
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {

// The golden frame around the chosen element of a list or menu. It glows with the frame counter and
// is partly outside of the area, so it covers nothing.
void DrawChosenFrame(morvo::Graphics& g, const morvo::Rect& area, int frame);

}  // namespace game
