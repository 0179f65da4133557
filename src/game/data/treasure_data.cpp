/*
 * Turns the numbered prize columns of a treasure record into one list of chances, and looks up how
 * a kind of prize is announced. NewGame builds the list, so treasureChanceList() is empty until it
 * has run.
 */
#include "game/data/treasure_data.h"

#include "game/data/data_types.h"

namespace game {
namespace {

// How prizes are announced: the name of the kind, and the effect over the box.
struct Announcement {
    int dataType;
    const char* name;
    int effect;
};
constexpr Announcement kAnnouncements[] = {
    {DataTypes::Equip, "装備", 9}, {DataTypes::MapChip, "施設", 10}, {DataTypes::Valuable, "", 14},
    {DataTypes::Skill, "技", 16},  {DataTypes::Job, "職業", 20},
};

const Announcement& AnnouncementOf(int dataType) {
    // Static, because a reference to it is returned.
    static constexpr Announcement kNone = {-1, "", -1};
    for (const Announcement& entry : kAnnouncements)
        if (entry.dataType == dataType) return entry;
    // The effect −1 marks a missing entry. An empty name does not, since Valuable has one with
    // effect 14. Item has no entry and ends up here.
    return kNone;
}

}  // namespace

const char* TreasureData::DataTypeName(int dataType) { return AnnouncementOf(dataType).name; }
int TreasureData::EffectType(int dataType) { return AnnouncementOf(dataType).effect; }

void TreasureData::NewGame() {
    // Without this, a second NewGame would add every chance again.
    treasureChanceList_.clear();
    auto add = [&](int dataType, int id, int rate, int minNum, int maxNum) {
        // −1 marks an unused column; an id of 0 is accepted.
        if (id != -1) treasureChanceList_.push_back({{dataType, id}, rate, minNum, maxNum});
    };
    // Equipment has a single number column, passed as both minimum and maximum, so the amount is
    // fixed. Items below have a real range.
    add(DataTypes::Equip, equipId1, equipRate1, equipNum1, equipNum1);
    add(DataTypes::Equip, equipId2, equipRate2, equipNum2, equipNum2);
    add(DataTypes::Equip, equipId3, equipRate3, equipNum3, equipNum3);
    add(DataTypes::Item, itemId1, itemRate1, minItemNum1, maxItemNum1);
    add(DataTypes::Item, itemId2, itemRate2, minItemNum2, maxItemNum2);
    add(DataTypes::Item, itemId3, itemRate3, minItemNum3, maxItemNum3);
    add(DataTypes::MapChip, furnitureId, furnitureRate, furnitureNum, furnitureNum);
    add(DataTypes::Valuable, valuableId, valuableRate, valuableNum, valuableNum);
    add(DataTypes::Skill, skillId, skillRate, skillNum, skillNum);
    add(DataTypes::Job, jobId, jobRate, jobNum, jobNum);
}

}  // namespace game
