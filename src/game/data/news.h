#pragma once
#include <initializer_list>

namespace game {
class BaseTable;

// What the player has looked at in these tables is no news any more.
void ForgetNews(std::initializer_list<BaseTable*> tables);

}  // namespace game
