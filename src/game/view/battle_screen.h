#pragma once
#include <span>

#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class BattleSystem;
struct Team;

// What the screen of a team battle shows besides the fighters: bars, buttons, prizes, the result.
// `frame` counts the updates in the current state. Each item has a button.
void DrawBattleScreen(morvo::Graphics& g, const BattleSystem& battle, int frame, const Team& own,
                      const Team& rivals, std::span<const int> items);

}  // namespace game
