#pragma once
#include "game/game.h"

namespace game {

// What a facility gives to its neighbours …
struct FacilityAroundEffect {
    enum : int {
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

// … and teaches those who use it.
struct FacilityBonusParam {
    int ParamId = 0, Value = 0;
};

}  // namespace game
