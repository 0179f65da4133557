/*
 * Gives each situation its own bit in a 64-bit number, so that one record can fit several
 * situations at once. The table stores these bits in two int columns of BalloonData, and flag2
 * starts at bit 32. A new situation needs an unused bit, and existing bits must keep their places
 * because the table refers to them.
 */
#pragma once
#include <cstdint>

#include "game/game.h"

namespace game {

// Situations in which people say something, one bit each.
enum class BalloonFlags : int64_t {
    LostWay = int64_t(1) << 0,
    Rest = int64_t(1) << 1,
    Debut = int64_t(1) << 2,
    Down = int64_t(1) << 3,
    Rescue = int64_t(1) << 4,
    WakeUp = int64_t(1) << 5,
    Sleep = int64_t(1) << 6,
    Shopping = int64_t(1) << 7,
    SoldOut = int64_t(1) << 8,
    BeforeBuy = int64_t(1) << 9,
    AfterBuy = int64_t(1) << 10,
    ConstructionStart = int64_t(1) << 11,
    ConstructionEnd = int64_t(1) << 12,
    CraftStart = int64_t(1) << 13,
    CraftEnd = int64_t(1) << 14,
    Farming = int64_t(1) << 15,
    Lift = int64_t(1) << 16,
    DropOff = int64_t(1) << 17,
    Lookout = int64_t(1) << 18,
    Saved = int64_t(1) << 19,
    BattleEnd = int64_t(1) << 20,
    EnemyWait = int64_t(1) << 21,
    EnemyInSight = int64_t(1) << 22,
    Payment = int64_t(1) << 23,
    CaptureAnimal = int64_t(1) << 24,
    Mining = int64_t(1) << 25,
    UseFurniture = int64_t(1) << 26,
    SomeoneUsing = int64_t(1) << 27,
    Analysing = int64_t(1) << 28,
    Wandering = int64_t(1) << 29,
    CallClerk = int64_t(1) << 30,
    // Bit 31 is left out, and this is the first bit of flag2: 1 in that column means FriendThank,
    // 65536 (bit 16) means Watching.
    FriendThank = int64_t(1) << 32,
    Surething = int64_t(1) << 33,
    NewFind = int64_t(1) << 34,
    WelcomeStart = int64_t(1) << 35,
    WelcomeEnd = int64_t(1) << 36,
    InheritTeachStart = int64_t(1) << 37,
    InheritLearnStart = int64_t(1) << 38,
    InheritTeach = int64_t(1) << 39,
    InheritLearn = int64_t(1) << 40,
    InheritTeachEnd = int64_t(1) << 41,
    InheritLearnEnd = int64_t(1) << 42,
    Training = int64_t(1) << 43,
    UseFurnitureEnd = int64_t(1) << 44,
    WastelandRestoring = int64_t(1) << 45,
    Repairing = int64_t(1) << 46,
    MeetingKing = int64_t(1) << 47,
    Collecting = int64_t(1) << 48,
    Watching = int64_t(1) << 49,
};
// An enum class has no | of its own, so combined situations need this one.
constexpr BalloonFlags operator|(BalloonFlags a, BalloonFlags b) {
    return BalloonFlags(int64_t(a) | int64_t(b));
}

}  // namespace game
