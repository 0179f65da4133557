/*
 * Stores a few values by key in a plain vector and names the keys in use. Reads go through Find,
 * which walks the entries from the front, and return copies, so a value changes just through Set,
 * Pop, Remove, Clear or loading. Two separate types exist, one for int and one for 64-bit values,
 * each with its own enum of keys.
 */
#pragma once
#include <algorithm>
#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

#include "game/game.h"

namespace game {

// The small memory of a character: values by key, in the order in which they were first set.
template <class Key, class Value>
class Blackboard {
  public:
    Blackboard() = default;
    // Takes the pairs as they are, without looking for duplicate keys. Of two equal keys, the
    // first would be read, and Remove would erase both.
    Blackboard(std::initializer_list<std::pair<Key, Value>> values) : data_(values) {}

    int Count() const { return int(data_.size()); }
    // Tests whether there is an entry, not its value, so a key that was set to 0 is contained.
    bool ContainsKey(Key key) const { return Find(key); }
    Value Get(Key key, Value defaultValue = {}) const {
        const Value* value = Find(key);
        return value ? *value : defaultValue;
    }
    // Unlike that of std::map, this does not insert a missing key, and it returns a copy, so it
    // cannot be used to set a value.
    Value operator[](Key key) const { return Get(key); }
    int GetInt(Key key, Value defaultValue = {}) const { return int(Get(key, defaultValue)); }
    // A key that is already there keeps its place in the order.
    void Set(Key key, Value value) {
        if (Value* old = Find(key))
            *old = value;
        else
            data_.emplace_back(key, value);
    }
    Value Pop(Key key, Value defaultValue = {}) {
        Value value = Get(key, defaultValue);
        // The value was copied above, before the entry goes.
        return Remove(key), value;
    }
    bool Remove(Key key) {
        // The number of erased entries becomes true or false: false means that the key was not
        // there.
        return std::erase_if(data_, [&](const auto& entry) { return entry.first == key; });
    }
    void Clear() { data_.clear(); }
    auto begin() const { return data_.begin(); }
    auto end() const { return data_.end(); }

    void Saved(auto& io) {
        // The count and then each key before its value make up the layout of the save, so this
        // order must stay.
        io.Count(data_);
        for (auto& [key, value] : data_) io(key, value);
    }

  private:
    const Value* Find(Key key) const {
        for (const auto& [k, value] : data_)
            if (k == key) return &value;
        return nullptr;
    }
    // as_const selects the other overload; without it this one would call itself. The pointer is
    // good until the vector next changes.
    Value* Find(Key key) { return const_cast<Value*>(std::as_const(*this).Find(key)); }

    std::vector<std::pair<Key, Value>> data_;
};

// The numbers of both enums are saved. Keys that end in ENTITY_ID store the id of an entity, not a
// pointer: the entity may be gone when the id is used.
enum class BKI : int32_t {
    // The numbers 54 to 58 occur in both enums with different meanings. They do not clash, because
    // each enum has its own blackboard.
    BATTLE_FRAME = 4,
    BATTLE_STATE = 5,
    BATTLE_TEAM_ID = 6,
    BATTLE_GRID = 7,
    BATTLE_ATTACK_GAUGE = 8,
    BATTLE_OLD_POSITION_Z = 12,
    BATTLE_NEXT_POSITION_X = 13,
    BATTLE_NEXT_POSITION_Z = 14,
    BATTLE_SKILL_ID = 17,
    EXPECTED_PARAM_RECOVERY_RATE = 18,
    BIRTHPLACE_XI = 19,
    BIRTHPLACE_YI = 20,
    BATTLE_XI = 21,
    BATTLE_YI = 22,
    RECOVERY_ELAPSED_TIME_FRAMES = 24,
    RECOVERY_PARAM_VALUE_AT_START = 25,
    RECOVERY_PARAM_ID = 26,
    COMEBACK_COUNTER = 28,
    PRIORITY_STATE_BACK_UP = 29,
    CRAFTABLE_TIME_IN_ONE_DAY = 32,
    CRAFT_TOTAL_ELAPSED_TIME_IN_ONE_DAY = 33,
    CRAFT_ELAPSED_TIME_FRAME = 34,
    INHERIT_COUNT = 35,
    ADVENTURER_STAYING_DAY_COUNT = 39,
    CRAFT_DATA_TYPE = 40,
    CRAFT_DATA_ID = 41,
    TRANSPORT_CARGO_PARAM_ID = 42,
    TRANSPORT_CARGO_OPTION = 43,
    REPAIRING_ELAPSED_FRAMES = 54,
    VEHICLE_DATA_ID = 55,
    COLLECTING_FRAME = 56,
    RAID_XI = 57,
    RAID_YI = 58,
};
enum class BKL : int32_t {
    EXPLORATION_ELAPSED_FRAMES = 0,
    LAB_ENTITY_ID = 1,
    CONQUEST_TYPE = 2,
    CONQUEST_ID = 3,
    BATTLE_ORIGIN_ENTITY_ID = 15,
    BATTLE_TARGET_ENTITY_ID = 16,
    RECOVERY_FACILITY_ENTITY_ID = 23,
    RECOVERY_GAUGE_ENTITY_ID = 27,
    ATTACK_TARGET_TOWN_ENTITY_ID = 30,
    ATTACK_TARGET_FACILITY_ENTITY_ID = 31,
    ALLY_MONSTER_ASSIGNED_FACILITY_ENTITY_ID = 36,
    ADVENTURER_STAYING_TOWN_ENTITY_ID = 37,
    ADVENTURER_STAYING_INN_ENTITY_ID = 38,
    TRANSPORT_DESTINATION_TOWN_ENTITY_ID = 44,
    BIRTH_FEED_ENTITY_ID = 45,
    FRIEND_STAYING_INN_ENTITY_ID = 46,
    ZZZ_ENTITY_ID = 47,
    TENT_ENTITY_ID = 48,
    USE_FURNITURE_ENTITY_ID = 49,
    WASTELAND_GUIDE_ENTITY_ID = 50,
    EXPEDITION_HUT_ENTITY_ID = 51,
    GATHERABLE_ENTITY_ID = 52,
    REPAIRING_FACILITY_ENTITY_ID = 53,
    USE_FACILITY_ENTITY_ID = 54,
    FEED_ENTITY_ID = 55,
    PASTURE_ENTITY_ID = 56,
    ANIMAL_ENTITY_ID = 57,
    FARMING_FACILITY_ENTITY_ID = 58,
    SWEAT_ENTITY_ID = 59,
    VISITING_LAND_ENTITY_ID = 60,
    SHOP_ENTITY_ID = 61,
    SHELF_ENTITY_ID = 62,
    PRODUCT_ENTITY_ID = 63,
    REGI_ENTITY_ID = 64,
    PORT_ENTITY_ID = 65,
    COLLECTING_SPOT_ENTITY_ID = 66,
    FORMER_ENTITY_ID = 67,  // of the player's champion, while it waits for another town
};

using BlackboardInt = Blackboard<BKI, int>;
using BlackboardLong = Blackboard<BKL, int64_t>;

}  // namespace game
