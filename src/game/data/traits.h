#pragma once
#include <string>

#include "game/game.h"

// Interfaces that records of several tables implement. Shops, prizes and other screens take any
// record as `BaseData*` and find the interface with dynamic_cast.
namespace game {

enum class SellTarget { Customer, User };  // customers of the town's shops, or the player

struct Cost {
    int Value = 0, Currency = 0, PointType = 0;
    bool operator==(const Cost&) const = default;
};

struct IName {
    std::string name;
    virtual ~IName() = default;
};

struct IGroup {
    int group = 0;
    virtual ~IGroup() = default;
};

struct IRank {
    int rank = 0;
    virtual ~IRank() = default;
};

struct ICopperCoinExchange {
    int copperCoinExchangeRateNum = -1;  // pieces for one exchange; −1: cannot be exchanged
    bool canExchange() const { return copperCoinExchangeRateNum != -1; }
    virtual ~ICopperCoinExchange() = default;
};

struct IThrow {                     // can be thrown at a person as food
    bool isThrowingLocked = false;  // the player wants to keep it
    virtual ~IThrow() = default;
};

struct IPrice {
    virtual int GetPrice(SellTarget target) const = 0;
    virtual ~IPrice() = default;
};

struct IStock {
    virtual int stock() const = 0;
    virtual int maxStock() const { return 999; }
    virtual void AddStock(int num) = 0;
    virtual void SubStock(int num) = 0;
    virtual ~IStock() = default;
};

struct ICraft {
    virtual int CraftTimeSec() const = 0;
    virtual int CraftTermStudioLevel() const = 0;
    virtual int CraftTermIntelligence() const = 0;
    virtual bool IsCraftable() const = 0;
    bool IsCrafted() const { return craftCount_ > 0; }
    void AddCraftCount(int value) { craftCount_ += value; }
    virtual ~ICraft() = default;

  protected:
    int craftCount_ = 0;
};

// The same values, stored in columns of the record.
struct OwnCraft : ICraft {
    int craftTermStudioLevel = 0, craftTermIntelligence = 0, craftTimeSeconds = 0;

    int CraftTimeSec() const override { return craftTimeSeconds; }
    int CraftTermStudioLevel() const override { return craftTermStudioLevel; }
    int CraftTermIntelligence() const override { return craftTermIntelligence; }
};

}  // namespace game
