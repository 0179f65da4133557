/*
 * Holds one message shown for an event, with its title, text and a flag for full screen.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct EventMessageData : BaseData {
    enum Flag : int { FLAG_FULL_SCREEN = 1 };
    // Numbered by position from 0, so ID_USE_ITEM is 6.
    enum {
        ID_DUMMY,
        ID_FIND_NEW_FACILITY,
        ID_GET_COIN,
        ID_GET,
        ID_NEW_RESIDENT,
        ID_SAD,
        ID_USE_ITEM,
    };

    // Columns
    int type = 0;
    std::string title, text;

    bool isFullScreen() const { return Check(FLAG_FULL_SCREEN); }
};

}  // namespace game
