/*
 * Describes a collectable thing and counts how many the player has. The count is saved right after
 * the values of BaseData, and loading relies on this same order. The columns for crafting are
 * inherited.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {

struct CollectionData : BaseData, IStock, OwnCraft {
    enum Category : int { CATEGORY_INSECT, CATEGORY_FISH, CATEGORY_ART };
    enum Flag : int { FLAG_CRAFTABLE = 1 };

    // Columns
    int category = 0;
    std::string name;
    int res = 0, seb = 0, iconU = 0, iconV = 0, silverPrice = 0;

    int stock() const override { return stock_; }
    void AddStock(int value) override;
    void SubStock(int value) override;
    bool IsCraftable() const override { return Check(FLAG_CRAFTABLE); }

    void Saved(auto& io) {
        BaseData::Saved(io);
        io(stock_);
    }

  private:
    int stock_ = 0;
};

}  // namespace game
