/*
 * Describes a trade of one kind of equipment for another, whose required number grows with each
 * exchange counted. Only that count is added to the saved data.
 */
#pragma once
#include "game/data/base_data.h"

namespace game {

struct ExchangeData : BaseData {
    enum Category : int {
        CATEOGRY_WEAPON,
        CATEOGRY_SHIELD,
        CATEOGRY_BODY,
        CATEOGRY_HEAD,
        CATEOGRY_ACCESSORY,
    };
    enum Flag : int { FLAG_INIT_FIND = 1 };

    // Columns
    int category = 0, srcEquipId = 0, dstEquipId = 0, initRequiredNum = 0, requiredNumRisingNum = 0;

    int exchangedCount() const { return exchangedCount_; }
    // With 3 at first and a rise of 2, the price after 4 exchanges is 3 + 4 * 2 = 11.
    int requiredNum() const { return initRequiredNum + exchangedCount_ * requiredNumRisingNum; }
    void AddExchangedCount(int count) { exchangedCount_ += count; }

    void NewGame() override;
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(exchangedCount_);
    }

  private:
    int exchangedCount_ = 0;
};

}  // namespace game
