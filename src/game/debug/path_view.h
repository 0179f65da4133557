#pragma once
#include "game/game.h"

namespace morvo {
class Graphics;
}
namespace game {
class World;

// For developers: draws the data of path finding.
void DrawSearch(morvo::Graphics& g, World& world, int);  // the last search and its path
void DrawNodeCost(morvo::Graphics& g, World& world, int);
void DrawNodeConnect(morvo::Graphics& g, World& world, int);  // raiders use the same steps
void DrawAttackNodeCost(morvo::Graphics& g, World& world, int);

void RecordSearches(World& world, bool on);

}  // namespace game
