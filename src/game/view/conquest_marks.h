#pragma once
#include "base/coordinate.h"

namespace morvo {
class Graphics;
}
namespace game {
class BossConquestSystem;
class Conquest;
class ConquestButtons;

// The sword above a place that parties go to, and the two buttons of its menu. `foot` is the place
// on the view, `height` how far above it the sword hangs. While the party meets, members on their
// way carry a mark.
void DrawConquestButtons(morvo::Graphics& g, const ConquestButtons& buttons,
                         const Conquest& conquest, morvo::Pos foot, int height, bool gathers);

void DrawBossButtons(morvo::Graphics& g, const BossConquestSystem& bosses,
                     const ConquestButtons& buttons);
void InsertBossFlags(const BossConquestSystem& bosses, int frame);  // where a party goes or fights

}  // namespace game
