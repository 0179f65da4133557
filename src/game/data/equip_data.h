/*
 * Describes one kind of equipment: its table columns, together with the level, experience and
 * stock that change during play. Experience raises level_ until it meets maxLevel_, and from then
 * on IsGrowLock holds until the lock is opened. Parameter bonuses are found by parameter id, with
 * ids starting at 10. Saved passes on the play state and leaves out the columns declared here.
 */
#pragma once
#include <span>

#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {
class Entity;

struct EquipData : BaseData,
                   IName,
                   IStock,
                   IPrice,
                   IGroup,
                   IRank,
                   OwnCraft,
                   ICopperCoinExchange,
                   IThrow {
    enum Category : int { CATEGORY_WEAPON, CATEGORY_ARMOR, CATEGORY_ACCESSORY };
    // Each number is the position in the list, so TYPE_SHIELD is 11. A type inserted in the middle
    // would renumber those after it.
    enum Type : int {
        TYPE_HAND,
        TYPE_SWORD,
        TYPE_WAND,
        TYPE_AX,
        TYPE_SPEAR,
        TYPE_HAMMER,
        TYPE_STICK,
        TYPE_GUN,
        TYPE_BOW,
        TYPE_BOOK,
        TYPE_TOOL,
        TYPE_SHIELD,
        TYPE_BODY,
        TYPE_HEAD,
        TYPE_ACCESSORY,
    };
    // Single bits, so one kind can carry several at once. The next free bit is 8192.
    enum Flag : int {
        FLAG_EMPTY = 1,  // the content of an empty slot
        FLAG_BUILD = 2,
        FLAG_LEVELING = 4,
        FLAG_TORCH = 8,
        FLAG_CRAFTABLE = 16,
        FLAG_INIT_EQUIP = 32,
        FLAG_FISHING_ROD = 64,
        FLAG_FISHING_NET = 128,
        FLAG_INIT_FIND = 256,
        FLAG_PROJECTILE = 512,
        FLAG_FOR_WOMEN = 1024,
        FLAG_WASTELAND_RESTORING = 2048,
        FLAG_BUTTERFLY_NET = 4096,
    };
    static constexpr int MAX_LEVEL = 99;

    // Columns
    int category = 0, type = 0, sortId = 0, res = 0, img = 0, motion = 0, iconU = 0, iconV = 0,
        unlockEquip = 0, expRate = 0, attribute = 0;
    Ints2 parameters;
    int shootingRange = 0, currency = 0, mixBonusExp = 0;
    Ints prices;
    int productCost = 0;

    // Not in the list in Saved, so it is not kept with the game.
    int pvpOpponentEquipLevel = 0;  // for an opponent in the arena; 0: use its own level

    const char* partName() const;
    EquipData* equipDataForUnlock() const;

    // All pieces of a kind share their level. Some levels are locked; the player opens a lock with
    // more pieces or diamonds.
    int level() const { return level_; }
    int exp() const { return exp_; }
    int maxLevel() const { return maxLevel_ < MAX_LEVEL ? maxLevel_ : MAX_LEVEL; }
    int GetMaxExp(int level) const;
    int maxExp() const { return GetMaxExp(level_); }
    // Compares with the raw maxLevel_. At level 5 with maxLevel_ 5 the kind is locked but not
    // finished. At level 99 with maxLevel_ 99 both this and IsMaxLevel are true, so test
    // IsMaxLevel first to tell the two apart.
    bool IsGrowLock() const { return level_ >= maxLevel_; }
    bool IsMaxLevel() const { return level_ >= MAX_LEVEL; }
    bool AddExpAndLevelup(int add);  // true: it has gained a level
    int GetNextLockRestExp() const;
    std::span<const int> lockLevels() const;
    std::span<const int> lockCondValues() const;
    std::span<const int> lockCoinOpens() const;
    int GetOpenEquipCost() const;
    int GetOpenCoinCost() const;
    void OpenLock();

    static std::span<const int> CategoryParamIds(int category);
    static int GetParamIndex(int paramId) { return paramId - 10; }
    const Ints* GetParam(int paramId) const {
        // An id below 10 gives a negative index, which becomes a huge size_t, so the single
        // comparison below rejects ids on both sides. Id 12 is row 2.
        size_t row = size_t(GetParamIndex(paramId));
        return row < parameters.size() ? &parameters[row] : nullptr;
    }
    // The bonus to a parameter. `level` 0 means the piece's own level.
    int GetParamValue(int paramId, int level) const;
    static int GetParamValue(const Entity* wearer, const EquipData& equip, int paramId, int level);
    int GetTotalParamValue(const Entity* wearer) const;
    int GetEvaluation(const Entity* wearer) const { return GetTotalParamValue(wearer); }
    static int Diff(const EquipData* src, const EquipData* dst, int paramId, const Entity* wearer);

    int stock() const override { return stock_; }
    void AddStock(int num) override;
    void SubStock(int num) override;
    // The index is not checked, so prices needs an entry for each target asked for.
    int GetPrice(SellTarget target) const override { return prices[size_t(target)]; }
    bool IsCraftable() const override { return Check(FLAG_CRAFTABLE); }

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(level_, maxLevel_, stock_, craftCount_, isThrowingLocked, exp_);
    }

  private:
    size_t LockStep() const;
    int level_ = 1, maxLevel_ = 5, stock_ = 0, exp_ = 0;
};

}  // namespace game
