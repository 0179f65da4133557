#pragma once
#include "game/screens/screen_ref.h"

namespace game {

// What the farm is opened for
enum FarmListMode : int {
    MODE_FARM_READ_LIST,
    MODE_FARM_TAKE_MONSTER,  // into a room
    MODE_FARM_MIX_SELECT,    // those that another one swallows
    MODE_FARM_GROW_BASE,     // the one that grows
};
inline constexpr size_t MONSTER_MIX_MAX = 10;

// Whom a menu of large buttons is for, and how it ended
enum SelectFormMode : int {
    MODE_SELECT_NORMAL,
    MODE_SELECT_MONSTER_BED,
    MODE_SELECT_MONSTER_RECOVER,
    MODE_SELECT_MONSTER_SHOP,
    MODE_SELECT_EGG_ROOM,
};
enum SelectFormResult : int { SELECT_FORM_RESULT_RELEASE = 1, SELECT_FORM_RESULT_ADD_TO_FARM };

int CalcMonsterRecover(Entity& monster);      // diamonds, for one on the farm
EntityList NeighboursOf(const Entity& ally);  // of the same town, itself among them

}  // namespace game
