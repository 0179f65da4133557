#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class World;

// For developers: what the path finder sees.
void DrawSearch(morvo::Graphics& g, World& world, int);  // the last one, and the way it found
void DrawNodeCost(morvo::Graphics& g, World& world, int);
void DrawNodeConnect(morvo::Graphics& g, World& world, int);  // raiders take the same steps
void DrawAttackNodeCost(morvo::Graphics& g, World& world, int);

void RecordSearches(World& world, bool on);

}  // namespace game
