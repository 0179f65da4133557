/*
 * Turns food into pending amounts and lets them run into an egg in small shares. Add sums the
 * bonuses, and each call of Flow moves one share of every amount that is not 0.
 */
#include "game/town/egg_gain.h"

#include <algorithm>

#include "game/data/item_data.h"
#include "game/data/param.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/entity.h"

namespace game {

void EggGain::Add(const ItemData& food, int count) {
    amounts[EXP] += count * food.eggBonusExp;
    amounts[TIME] += count * food.eggBonusTime;
    for (int key = ATK; key <= SP; key++)
        if (food.eggBonusType == key - ATK || food.eggBonusType == ItemData::EGG_BONUS_TYPE_ALL)
            amounts[key] += count * food.eggBonusValue;
}

void EggGain::Flow(Entity& egg) {
    constexpr int kMostAtOnce = 50;
    int divisor = 8;  // while time is being saved, the values after it change faster, too
    for (int key = EXP; key < END; key++) {
        int& rest = amounts[key];
        if (rest == 0) continue;
        if (key == TIME) divisor = 5;
        // A rest of 100 gives 12 with divisor 8 and 20 with divisor 5. The lower bound of 1 lets a
        // rest below the divisor run out.
        int share = std::clamp(rest / divisor, 1, kMostAtOnce);
        rest -= share;
        if (key == EXP)
            egg.egg().AddExp(share);
        else if (key == TIME)
            egg.egg().TimeSaving(share * int64_t(1000));
        else
            Param::AddValue(&egg, Param::Offensive + key - ATK, share);
    }
}

}  // namespace game
