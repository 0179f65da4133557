/*
 * Names the events that code refers to by number, and holds the table row of an event with a count
 * of its executions. The count is the only state of its own that an event saves. It starts at 0 in
 * a new game, and isExecuted is derived from it.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

// Events that the code starts. Conditions or other events start the rest.
enum EventId {
    // The numbers are written out and have gaps, for example from 19 to 21, so a new name must not
    // shift the existing ones.
    EVENT_HAVE_NO_EQUIP = 0,
    EVENT_CAN_NOT_EQUIP = 1,
    EVENT_CURRENT_EQUIP = 2,
    EVENT_GRASS_WAREHOUSE_COMPLETE = 3,
    EVENT_WOOD_WAREHOUSE_COMPLETE = 4,
    EVENT_FOOD_WAREHOUSE_COMPLETE = 5,
    EVENT_IRON_WAREHOUSE_COMPLETE = 6,
    EVENT_MAGIC_WAREHOUSE_COMPLETE = 7,
    // The run after it is grass 9, wood 10, food 11, iron 12 and magic 13, the same order as the
    // warehouse events 3 to 7. Stamina stands apart at 24, so it can't be reached by counting on
    // from here.
    EVENT_MONEY_NOT_ENOUGH = 8,  // followed by one event for each type of point
    EVENT_GRASS_NOT_ENOUGH = 9,
    EVENT_WOOD_NOT_ENOUGH = 10,
    EVENT_FOOD_NOT_ENOUGH = 11,
    EVENT_IRON_NOT_ENOUGH = 12,
    EVENT_MAGIC_NOT_ENOUGH = 13,
    EVENT_NO_TROPHY_REWARD = 14,
    EVENT_FAREWELL = 15,
    EVENT_CAN_NOT_LEAVE_NOW = 16,
    EVENT_KING_STAYS = 17,
    EVENT_JOB_UNKNOWN = 18,
    EVENT_HAVE_NO_FACILITY = 19,
    EVENT_FIRST_TALK = 21,
    EVENT_STAMINA_NOT_ENOUGH = 24,
    EVENT_STAMINA_WAREHOUSE_COMPLETE = 25,
    EVENT_MAX_WAREHOUSES_NUM = 26,
    EVENT_ITEM_NOT_ENOUGH = 27,
    EVENT_NO_RIGHT = 28,
    EVENT_LOGIN_ANNOUNCE = 56,
    EVENT_BATTLE_SCORE_RESULT = 57,
    EVENT_BATTLE_SCORE_LATE = 58,
    EVENT_MISSION_FAIURE = 60,
    EVENT_ABOUT_MASTERS = 75,
    EVENT_FIRST_MONSTER_DROP_EGG = 76,
    EVENT_CAN_NOT_USE_GLOBAL_ITEM = 81,
    EVENT_CAN_NOT_SET_SKILL = 82,
    EVENT_TOWN_AREA_EXPANDED = 83,
    EVENT_CAN_NOT_SET_SKILL_BY_JOB = 85,
    EVENT_THE_EQUIPMENT_IS_FOR_WOMEN = 86,
    EVENT_CAN_NOT_DESTRUCT = 87,
    EVENT_CLEAR_AREA_AND_GET_TOWNHALL = 94,
    EVENT_RESIDENT_GROW_LOCK_EXPLAIN = 95,
    EVENT_REVIEW = 96,
    EVENT_CAN_NOT_REMOVE_SKILL_NOW = 98,
    EVENT_BLACKSMITH_CHANGE_COMPENSATION = 175,
    EVENT_UNRELEASED_JOB_COMPENSATION = 176,
    EVENT_FIRST_MEAL = 231,
};

struct EventData : BaseData {
    // Columns
    bool onceLimit = false;
    Ints2 termScript, execScript;

    int execNum() const { return execNum_; }
    bool isExecuted() const { return execNum_ > 0; }
    void AddExeCount(int num);
    void SubExeCount(int num);  // only in the developer's build

    void NewGame() override { execNum_ = 0; }
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(execNum_);
    }

  private:
    int execNum_ = 0;
};

}  // namespace game
