#pragma once
#include <cstdint>

#include "game/common/save_fields.h"

namespace game {
struct MonsterData;

struct MonsterComponent {
    enum Flag : int { FLAG_KEPT = 1, FLAG_BOSS = 2, FLAG_AURA = 4, FLAG_DASH = 8 };
    static constexpr const char* FLAG_NAMES[] = {"飼育されている", "ボス", "オーラ", "ダッシュ"};
    enum State : int {
        STATE_NONE,
        STATE_SLEEP,
        STATE_PATROL,
        STATE_BATTLE,
        STATE_ATTACK,
        STATE_IDLE,
        STATE_CARRIED,
        STATE_RECOVERY,
    };
    static constexpr const char* STATE_NAMES[] = {"なし",   "睡眠中",     "巡回中",   "戦闘中",
                                                  "襲撃中", "のらくら中", "運ばれ中", "回復中"};

    int dataId = 0;
    int rank = 0, level = 0, maxLevel = 0, exp = 0;
    int elpasedFrames = 0;  // its age
    int flag = 0;
    int64_t farmManageNum = 0;  // not saved: its record on the monster farm

    MonsterData& data() const;
    bool Check(int bits) const { return flag & bits; }
    void On(int bits) { flag |= bits; }
    void Off(int bits) { flag &= ~bits; }
    bool isBoss() const { return Check(FLAG_BOSS); }
    bool isAura() const { return Check(FLAG_AURA); }

    int expMax() const;   // for the next level
    int expRate() const;  // percent
    int AddExp(int add);  // returns the gained levels; no effect at the highest level

    void Saved(auto& io) {
        io(Short(dataId), Short(rank), Short(level), Short(maxLevel), exp, Short(elpasedFrames),
           flag);
    }
};

}  // namespace game
