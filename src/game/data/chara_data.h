/*
 * Describes one character as a row of its table; whether it is animated is a bit of the inherited
 * flag, tested with Check.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct CharaData : BaseData {
    enum Type : int { TYPE_RESIDENT, TYPE_ENEMY, TYPE_SPECIAL, TYPE_VISITOR };
    enum Flag : int { FLAG_ANIMATION = 1 };
    enum { ID_RULER = 0, ID_ASSIST = 2, ID_TOLLIVER = 3 };

    // Columns
    std::string name;
    int type = 0, dataId = 0, res = 0, img = 0, imgU = 0, imgV = 0;

    bool isAnimation() const { return Check(FLAG_ANIMATION); }
};

}  // namespace game
