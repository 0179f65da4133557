#pragma once
#include <algorithm>
#include <cstdint>

#include "game/common/save_fields.h"
#include "game/data/define.h"

namespace game {
struct EggData;
struct MonsterData;

struct EggComponent {
    int dataId = 0;
    int rank = 0, level = 0;
    int monsterDataId = -1;  // the monster inside; −1: undecided
    int exp = 0;
    int itemChargeNum = 0;        // number of items it was fed
    int64_t hatchTimeMillis = 0;  // 0: not hatching

    const EggData& data() const;
    const MonsterData* monsterData() const;  // null: undecided

    bool isGrowing() const { return hatchTimeMillis != 0; }
    int64_t remainingHatchTimeMillis() const;  // at least 0
    int64_t remainingHatchTimeSeconds() const { return remainingHatchTimeMillis() / 1000; }
    int maxLevel() const { return std::min(rank * 10, Define::MAX_MONSTER_LEVEL); }
    int maxItemChargeNum() const { return rank * Define::MAX_EGG_ITEM_CHARGE_NUM_FACTOR; }
    int remainingItemChargeNum() const { return std::max(maxItemChargeNum() - itemChargeNum, 0); }
    int expMax() const;                                       // for the next level
    int expRate() const;                                      // percent
    int expWhenChargeToMonster() const { return rank * 50; }  // for the monster that eats it

    void AddExp(int add);  // no effect at the highest level
    void TimeSaving(int64_t subTimeMillis) { hatchTimeMillis -= subTimeMillis; }
    void AddChargeItem(int amount) { itemChargeNum += amount; }

    void Saved(auto& io) {
        io(Short(dataId), Short(monsterDataId), Short(rank), Short(level), exp, itemChargeNum,
           hatchTimeMillis);
    }
};

}  // namespace game
