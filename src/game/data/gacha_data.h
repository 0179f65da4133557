#pragma once
#include "game/data/base_data.h"

namespace game {

enum class GachaType : int { Job, Equip, MapChip, Item, Friend };

// One period of a lottery. The job table writes its two rate columns in another way than the four
// other tables. `NewGame` converts both into rows of {prize group, chance in 1/1000}.
struct BaseGacha : BaseData {
    int startMonth = 0, startDate = 0, finishMonth = 0, finishDate = 0;
    std::string explain;
    Ints rankRates;  // in 1/1000, for the ranks C, B, A, S

    const Ints2& GroupRateTable() const { return groupRateTable_; }
    const Ints& RankRates() const { return rankRates; }
    const Ints2& GroupSRankExtraRateTable() const { return groupSRankExtraRateTable_; }
    bool IsDuring() const;  // today
    bool IsDuring(int month, int day) const;

    virtual std::string GetGroupRateTableString() const = 0;
    virtual std::string GetGroupSRankExtraRateString() const = 0;
    void NewGame() override;

  private:
    Ints2 groupRateTable_, groupSRankExtraRateTable_;
};

struct TextGacha : BaseGacha {
    std::string groupRateTable, groupSRankExtraRate;
    std::string GetGroupRateTableString() const override { return groupRateTable; }
    std::string GetGroupSRankExtraRateString() const override { return groupSRankExtraRate; }
};
struct GachaEquipData : TextGacha {};
struct GachaChipData : TextGacha {};
struct GachaItemData : TextGacha {};
struct GachaFriendData : TextGacha {};

struct GachaJobData : BaseGacha {
    Ints3 groupRateTable, groupSRankExtraRate;
    std::string GetGroupRateTableString() const override;
    std::string GetGroupSRankExtraRateString() const override;
};

}  // namespace game
