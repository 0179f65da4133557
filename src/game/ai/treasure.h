#pragma once
#include <deque>

#include "game/game.h"

namespace game {
class Entity;
struct TreasureData;
struct TreasureResult;

// What a chest holds. It is drawn at random once.
std::deque<TreasureResult> DrawContents(const TreasureData& chest);

// Gives one thing out of the chest. With a chest on the map the player sees that there, and things
// that people gather lie beside it. Without one, as on a screen, all goes into the stores.
void TreasureBoxResult(std::deque<TreasureResult>& contents, Entity* chest, bool addsPopup);

// Why the chests in the yards of this town stay closed, with <0> for its name. Null: somebody opens
// them, or there are none.
const char* WhyChestsWait(const Entity& town);

}  // namespace game
