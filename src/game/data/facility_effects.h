#pragma once
#include "game/game.h"

namespace game {

// An effect of a facility on its neighbours …
struct FacilityAroundEffect {
    enum Kind : int {
        CategoryExp,
        CategoryRecovery,
        CategoryWarehouseCapacity,
        CategoryHpMax,
        CategoryTargetCost,
        CategoriesNum,
    };
    int Category = 0, Type = 0, Value = 0;
    static const char* GetCategoryName(int category);
    static const char* GetCategoryValueFormat(int category);
    static const char* GetCategoryTextFormat(int category);
};

// … and experience for its users.
struct FacilityBonusParam {
    int ParamId = 0, Value = 0;
};

}  // namespace game
