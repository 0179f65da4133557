#pragma once
#include "game/game.h"

namespace game {

enum class GetEventType { Coin, Point, Chip, Item, valuable, Equip, Skill };

namespace AppData {
// Gives the player `num` pieces of something. `id` is its id in its table, or a Param for points. A
// thing that was never found becomes found and new. Things that a town stores go to the current
// town; what does not fit there is lost. False: nothing fitted.
bool Grant(GetEventType kind, int id, int num);
}  // namespace AppData

}  // namespace game
