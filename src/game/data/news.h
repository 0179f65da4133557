#pragma once
#include <initializer_list>

#include "game/game.h"

namespace game {
class BaseTable;
}
namespace game::AppData {

// What the player has looked at in these tables is no news any more.
void DeleteNew(std::initializer_list<BaseTable*> tables);

}  // namespace game::AppData
