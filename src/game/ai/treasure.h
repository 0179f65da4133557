#pragma once
#include <deque>

#include "game/game.h"

namespace game {
class Entity;
struct TreasureData;
struct TreasureResult;

// What a chest holds, drawn by lot once.
std::deque<TreasureResult> DrawContents(const TreasureData& chest);

// Gives one thing out of it. With a chest on the map that is seen there, and what lies about for
// others to gather comes out beside it; without one, as on a screen, all goes into the stores.
void TreasureBoxResult(std::deque<TreasureResult>& contents, Entity* chest, bool addsPopup);

}  // namespace game
