#pragma once
#include "game/game.h"

namespace game {

enum class GetEventType { Coin, Point, Chip, Item, valuable, Equip, Skill };

namespace AppData {
// Gives the player so many of something, `id` in its table; for points it is the Param. What was
// never found becomes found and new. What a town keeps goes to the current one; what does not fit
// there is lost. False: nothing fitted.
bool Grant(GetEventType kind, int id, int num);
}  // namespace AppData

}  // namespace game
