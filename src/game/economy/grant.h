#pragma once
#include "game/game.h"

namespace game {
class Entity;

enum class GetEventType { Coin, Point, Chip, Item, valuable, Equip, Skill };

namespace AppData {
// Gives the player `num` pieces of something. `id` is its id in its table, or a Param for points. A
// thing that was never found becomes found and new. Things that a town stores go to `town`; what
// does not fit there is lost. False: nothing fitted.
bool Grant(Entity* town, GetEventType kind, int id, int num);
}  // namespace AppData

}  // namespace game
