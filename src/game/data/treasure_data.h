#pragma once
#include "game/data/base_data.h"
#include "game/data/treasure_info.h"

namespace game {

struct TreasureData : BaseData {
    enum Flag : int {
        FLAG_SPECIAL = 1,  // cannot be opened until a town reaches it
        FLAG_SCORE_RANKING = 2,
        FLAG_NON_LOST = 4,
        FLAG_PVP_REWARD = 8,
    };

    // Columns
    std::string name;
    int res = 0, img = 0, group = 0, minLevel = 0, maxLevel = 0, hp = 0, rank = 0, week = 0,
        equipId1 = 0, equipRate1 = 0, equipNum1 = 0, equipId2 = 0, equipRate2 = 0, equipNum2 = 0,
        equipId3 = 0, equipRate3 = 0, equipNum3 = 0, itemId1 = 0, itemRate1 = 0, minItemNum1 = 0,
        maxItemNum1 = 0, itemId2 = 0, itemRate2 = 0, minItemNum2 = 0, maxItemNum2 = 0, itemId3 = 0,
        itemRate3 = 0, minItemNum3 = 0, maxItemNum3 = 0, furnitureId = 0, furnitureRate = 0,
        furnitureNum = 0, valuableId = 0, valuableRate = 0, valuableNum = 0, skillId = 0,
        skillRate = 0, skillNum = 0, jobId = 0, jobRate = 0, jobNum = 0;

    // All possible contents. When it is opened, each chance is tried once.
    const List<TreasureChance>& treasureChanceList() const { return treasureChanceList_; }
    bool isSpecial() const { return Check(FLAG_SPECIAL); }
    // The text and effect for announcing a prize. Empty and −1 for tables that are not used for
    // prizes.
    static const char* DataTypeName(int dataType);
    static int EffectType(int dataType);

    void NewGame() override;

  private:
    List<TreasureChance> treasureChanceList_;
};

}  // namespace game
