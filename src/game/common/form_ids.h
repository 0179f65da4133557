/*
 * Numbers the forms; 902, 909 and 910 are defined in the form classes themselves, so a new number
 * must avoid those, too.
 */
#pragma once
#include "game/game.h"

namespace game::AppData {

enum FormId {
    FORMID_BOOT = 0,
    FORMID_GAME = 1,
    FORMID_RANK = 2,
    FORMID_SUB = 3,
    FORMID_TALK = 4,
    FORMID_HELP = 5,
    FORMID_PRINT = 6,
    FORMID_DIALOG = 7,
    FORMID_DEBUG = 8,
    FORMID_AIRSHIP = 9,
    FORMID_BATTLE = 10,
    FORMID_EXPEDITION_BATTLE = 11,
    FORMID_LINEUP = 903,
};

}  // namespace game::AppData
