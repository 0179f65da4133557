/*
 * Describes a skill: what it does, when it applies, what it costs and how many of its books are in
 * stock. CalcUseMP gives the cost for a user, and GetEvaluation builds on it to rank skills
 * against each other. AddStock and SubStock keep the stock in its bounds; NewGame empties it, and
 * Deserialized marks a stocked skill as found.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {
class Entity;

struct SkillData : BaseData, IName, IStock, IPrice, OwnCraft, ICopperCoinExchange {
    enum Category : int { CATEGORY_ATTACK, CATEGORY_CURE, CATEGORY_ACTIVITY };
    // Numbered by position from 0, so an entry put in the middle renumbers those after it, and
    // numbers stored elsewhere would then mean another type.
    enum Type : int {
        TYPE_NONE,
        TYPE_MAGIC,
        TYPE_RECOVERY,
        TYPE_STEAL,
        TYPE_COOK,
        TYPE_FARM,
        TYPE_BUILD,
        TYPE_LIFT,
        TYPE_SMITH,
        TYPE_LAND_SPEED_UP,
        TYPE_WATER_SPEED_UP,
        TYPE_LONG_RANGE_ATTACK,
        TYPE_RESEARCH,
        TYPE_DAIRY_FARM,
        TYPE_TREASURE_ANALYSIS,
        TYPE_RESURRECTION,
        TYPE_CRAFT,
        TYPE_POISON_ATTACK,
        TYPE_REFLECTION,
        TYPE_CONTINUITY_ATTACK,
        TYPE_COUNTER,
        TYPE_HALF_DAMAGE,
        TYPE_EVATION_UP,
        TYPE_CRITICAL_UP,
        TYPE_PERFECT_DEFENCE,
        TYPE_ALL_ATTACK,
        TYPE_LINE_ATTACK,
        TYPE_RANGE_ATTACK,
        TYPE_BUILD_SKIP,
        TYPE_CRAFT_SKIP,
        TYPE_TELEPORT,
        TYPE_GATHER_SKIP,
        TYPE_TREASURE_ANALYSIS_SKIP,
        TYPE_DASH,
        TYPE_MINING,
        TYPE_DISPATCH_RANGE_EXPAND,
        TYPE_CLOUD_DISPEL_RANGE_EXPAND,
        TYPE_EXP_UP,
        TYPE_DISPATCH_COST_DOWN,
        TYPE_HP_AUTO_RECOVERY,
        TYPE_MP_AUTO_RECOVERY,
        TYPE_ENERGY_AUTO_RECOVERY,
        TYPE_FACILITY_HP_RECOVERY_UP,
        TYPE_FACILITY_ENERGY_RECOVERY_UP,
        TYPE_FACILITY_MP_RECOVERY_UP,
        TYPE_GUTS,
        TYPE_STEALTH,
        TYPE_SIXTH_SENSE,
        TYPE_EQUIP_MASTER,
        TYPE_NON_BATTLE_WHEN_GATHER,
        TYPE_NON_GATHER,
        TYPE_INDOOR_ACTIVITY_PRIORITY,
        TYPE_DISPATCH_ONE_LAP,
        TYPE_USE_OUTDOOR_FACILITY_PRIORITY,
        TYPE_WASTELAND_RESTORE_PRIORITY,
        TYPE_SCOUT_PRIORITY,
        TYPE_NON_BATTLE_WHEN_DEFEND,
        TYPE_TOWN_MAINTENANCE_PRIORITY,
        TYPE_FARM_PRIORITY,
        TYPE_FULL_RECOVERY_BEFORE_DISPATCH,
        TYPE_BOSS_BATTLE_ORDER,
        TYPE_RAID,
        TYPE_CRAFT_TIME_EXTENSION,
        TYPE_ART,
    };
    static constexpr int AUTO_RECOVERY_SKILL_TYPES[] = {
        TYPE_HP_AUTO_RECOVERY, TYPE_MP_AUTO_RECOVERY, TYPE_ENERGY_AUTO_RECOVERY};
    // Each value is a single bit, so a row can combine them: 9 is FLAG_MULTI with FLAG_FOR_BATTLE.
    // The next free bit is 131072.
    enum Flag : int {
        FLAG_MULTI = 1,
        FLAG_CRAFTABLE = 2,
        FLAG_INIT_FIND = 4,
        FLAG_FOR_BATTLE = 8,
        FLAG_OPPONENT_APPOINT = 16,  // has no use without an opponent
        FLAG_INVOKE_WHEN_DEFENCE = 32,
        FLAG_INVOKE_WHEN_ATTACK = 64,
        FLAG_KEEP_FIXED_TURNS = 128,
        FLAG_INVOCATION_RATE_SETTABLE = 256,
        FLAG_ATTACK = 512,  // only job groups that can learn them have these three
        FLAG_ATTACK_MAGIC = 1024,
        FLAG_RECOVERY_MAGIC = 2048,
        FLAG_TYPE_DUPLICATE_OK = 4096,
        FLAG_FORCE_INVOCATION = 8192,
        FLAG_FOR_BOW_NORMAL_ATTACK = 16384,
        FLAG_FOR_GUN_NORMAL_ATTACK = 32768,
        FLAG_MONSTER_EQUIPPABLE = 65536,
    };

    // Columns
    int category = 0, type = 0, value = 0, count = 0, shootingRange = 0, searchingRange = 0,
        range = 0, minMp = 0, maxMp = 0, motion = 0, requiredEquipType = 0, res = 0, img = 0,
        seb = 0, impactImg = 0, impactSeb = 0, iconU = 0, iconV = 0, currency = 0;
    // GetPrice uses the target as the index, so a row must have an entry for each target that is
    // asked for.
    Ints prices;
    std::string explain;

    bool IsForBattle() const { return Check(FLAG_FOR_BATTLE); }
    // The user must not be null. The cost follows the average of the user's parameter levels.
    int CalcUseMP(const Entity* user) const;
    // 0 for a user without a human component. The result can be negative, as a trader loses 1000
    // for a battle skill.
    int GetEvaluation(const Entity* user) const;  // skills with higher values are chosen first

    int stock() const override { return stock_; }  // number of books
    // Books beyond maxStock() are dropped, and the caller is not told.
    void AddStock(int num) override;
    void SubStock(int num) override;
    int GetPrice(SellTarget target) const override { return prices[size_t(target)]; }
    bool IsCraftable() const override { return Check(FLAG_CRAFTABLE); }

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        // The order of the fields is the format of the save, so moving or adding one changes it.
        io(stock_, craftCount_);
    }
    // Looks at the stock that was read, so it has to run after Saved.
    void Deserialized() override;

  private:
    int stock_ = 0;
};

}  // namespace game
