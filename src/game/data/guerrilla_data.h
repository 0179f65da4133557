/*
 * Combines table columns with one changing day number, which a new game sets back to 0.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct GuerrillaData : BaseData {
    // Columns
    int date = 0, hour = 0, terrain = 0;

    int shareDayNumber() const { return shareDay_; }
    void SetShareDayNumber(int day) { shareDay_ = day; }

    void NewGame() override { shareDay_ = 0; }

  private:
    int shareDay_ = 0;
};

}  // namespace game
