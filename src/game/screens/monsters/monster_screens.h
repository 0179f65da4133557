#pragma once
#include "game/screens/screen_ref.h"

namespace game {

// The purpose of the farm's list
enum FarmListMode : int {
    MODE_FARM_READ_LIST,
    MODE_FARM_TAKE_MONSTER,  // for a room
    MODE_FARM_MIX_SELECT,    // those that are used up in a mix
    MODE_FARM_GROW_BASE,     // the one that grows in a mix
};
inline constexpr size_t MONSTER_MIX_MAX = 10;

// The subject of a menu with large buttons, and its results
enum SelectFormMode : int {
    MODE_SELECT_NORMAL,
    MODE_SELECT_MONSTER_BED,
    MODE_SELECT_MONSTER_RECOVER,
    MODE_SELECT_MONSTER_SHOP,
    MODE_SELECT_EGG_ROOM,
};
enum SelectFormResult : int { SELECT_FORM_RESULT_RELEASE = 1, SELECT_FORM_RESULT_ADD_TO_FARM };

int CalcMonsterRecover(Entity& monster);      // the price in diamonds for a monster on the farm
EntityList NeighboursOf(const Entity& ally);  // all monsters of its town, including itself

}  // namespace game
