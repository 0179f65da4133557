#pragma once

#include "base/list_util.h"
#include "base/rect.h"
#include "game/common/save_fields.h"
#include "game/ecs/entity.h"

namespace game {
struct HouseData;

// A plot of land, its house, and its residents.
struct LandComponent {
    enum : int { SIZE_S, SIZE_M, SIZE_L, SIZE_XL };
    static constexpr const char* SIZE_NAMES[] = {"小", "中", "大", "特大"};
    enum Flag : int { FLAG_GIVE = 1, FLAG_PLACE_ENTRANCE = 2, FLAG_HOUSE_SETUP_FINISHED = 4 };

    int id = 0;
    int size = SIZE_S;
    int houseId = 0;
    int xi = 0, yi = 0, width = 0, height = 0;
    int flag = 0;
    Entities residents = {nullptr};  // first the owner or null, then lodgers
    Entities furnitures;             // rebuilt

    HouseData& houseData() const;
    int capacity() const;  // of the house, including the owner
    bool isFull() const { return int(residents.size()) >= capacity(); }
    Entity* owner() const { return residents.empty() ? nullptr : residents[0]; }
    void SetOwner(Entity* owner) {
        if (!residents.empty()) residents[0] = owner;
    }
    bool hasOwner() const { return owner(); }
    bool isNonOwner() const { return !owner(); }
    bool IsLiving(const Entity* resident) const { return Contains(residents, resident); }

    bool isHouseSetupFinished() const { return Check(FLAG_HOUSE_SETUP_FINISHED); }
    // The house has been built, but never had a door.
    bool WaitsForFirstDoor() const { return !isHouseSetupFinished() && Check(FLAG_PLACE_ENTRANCE); }
    bool Check(int bits) const { return flag & bits; }
    void FlagOn(int bits) { flag |= bits; }
    void FlagOff(int bits) { flag &= ~bits; }
    Rect ToRect() const { return {xi, yi, width, height}; }

    void Saved(auto& io) {
        io(id, Byte(size), Short(houseId), Short(xi), Short(yi), Short(width), Short(height), flag,
           residents);
    }
};

}  // namespace game
