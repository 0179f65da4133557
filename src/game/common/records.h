#pragma once
#include "game/game.h"

namespace game::AppData {

// Records in the save folder.
enum { RS_SYSTEM = 0, RS_RESOURCE = 1 };
enum {
    RSSYS_SYSSAVE = 0,
    RSSYS_SAVE1 = 1,
    RSSYS_SYSSAVE_BACKUP = 2,
    RSSYS_SAVE1_BACKUP = 3,
    RSSYS_SYSSAVE_BROKEN = 6,
    RSSYS_SAVE_NUM_MAX = 10,
};

}  // namespace game::AppData
