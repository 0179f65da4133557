#pragma once
#include "base/coordinate.h"
#include "base/rect.h"

namespace morvo {
class Graphics;
}
namespace game {
class ConquestButtons;
class DungeonConquestSystem;

// What stands over caves: the buttons of a party, its size, and a small window that shows the party
// inside.
void DrawDungeonParties(morvo::Graphics& g, const DungeonConquestSystem& caves,
                        const ConquestButtons& buttons);
morvo::Rect DungeonWindowAbove(morvo::Pos cave);

}  // namespace game
