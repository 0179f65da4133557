#pragma once
#include <initializer_list>

#include "game/game.h"

namespace game {
class BaseTable;
}
namespace game::AppData {

// Removes the mark "new" from records in these tables that the player has looked at.
void DeleteNew(std::initializer_list<BaseTable*> tables);

}  // namespace game::AppData
