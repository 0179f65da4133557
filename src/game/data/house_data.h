/*
 * Describes a kind of house: what it is, what it costs, who may own it and when it is open.
 * NewGame turns the costs column into the list that Costs returns, so that list is empty until
 * NewGame has run. CheckJob and isClosed read the columns directly and keep no state.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {
struct JobData;

struct HouseData : BaseData {
    enum Type : int { TYPE_HOUSE, TYPE_STORE };
    // Numbers follow from the order, so a name inserted in the middle changes the ones after it;
    // add new names at the end.
    enum Category : int {
        CATEGORY_PRIVATE_HOUSE,
        CATEGORY_KING_HOUSE,
        CATEGORY_WEAPON,
        CATEGORY_ARMOR,
        CATEGORY_ITEM,
        CATEGORY_FURNITURE,
        CATEGORY_SKILL,
        CATEGORY_INN,
        CATEGORY_RESTAURANT,
        CATEGORY_ACCESSORY,
        CATEGORY_RECOVERY,
        CATEGORY_ANALYSIS,
        CATEGORY_RESEARCH,
        CATEGORY_CHURCH,
        CATEGORY_SURVEY,
        CATEGORY_INSECTARIUM,
        CATEGORY_AQUARIUM,
        CATEGORY_ZOO,
        CATEGORY_MUSEUM,
    };
    enum CraftCategory : int {
        CRAFT_CATEGORY_EQUIP,
        CRAFT_CATEGORY_ITEM,
        CRAFT_CATEGORY_SKILL,
        CRAFT_CATEGORY_FURNITURE,
        CRAFT_CATEGORY_COLLECTION,
    };
    enum CraftType : int {
        CRAFT_TYPE_WEAPON,
        CRAFT_TYPE_ARMOR,
        CRAFT_TYPE_ACCESSORY,
        CRAFT_TYPE_ITEM,
        CRAFT_TYPE_SKILL,
        CRAFT_TYPE_FURNITURE,
        CRAFT_TYPE_FOOD,
        CRAFT_TYPE_ART,
    };
    enum EquipExpType : int {
        EQUIP_EXP_TYPE_NONE,
        EQUIP_EXP_TYPE_WEAPON,
        EQUIP_EXP_TYPE_SHIELD,
        EQUIP_EXP_TYPE_HEAD,
        EQUIP_EXP_TYPE_ACCESSORY,
    };
    // One bit per flag, so several fit in one number: 5 is craftable and hidden.
    enum Flag : int {
        FLAG_CRAFTABLE = 1,
        FLAG_FIX_BUILD = 2,
        FLAG_HIDE = 4,  // unknown at the start
        FLAG_SILVER_PAYMENT = 8,
        FLAG_ADVANCE_PAYMENT = 16,
        FLAG_COLLECTABLE = 32,
        FLAG_ADDITION_SHELF_FIXED = 64,
    };

    // Columns
    int type = 0, category = 0;
    std::string name;
    // Amounts by point type, with 0 for a type that is not needed; costs_ leaves the zeros out.
    Ints costs;
    // -1 means no limit here and in jobRank; the default 0 is a real group or category.
    int jobGroup = 0, jobCategory = 0;
    Ints capacity, maxExtraBedPlacementNums, maxStoreShelfPlacementNums,
        maxMonsterRoomPlacementNums;
    int res = 0, img = 0, bedId = 0, studioId = 0, regiId = 0, shelfId = 0, storageId = 0,
        floorId = 0, fenceId = 0, craftCategory = 0, craftType = 0, materialType = 0,
        materialPoint = 0, openingHour = 0, closingHour = 0, equipExpType = 0, jobRank = 0;

    const List<Cost>& Costs() const { return costs_; }
    bool CheckJob(const JobData& job) const;  // whether a person with this job can own it
    bool isClosed() const;                    // at the current hour; opening hours end at midnight

    void NewGame() override;

  private:
    List<Cost> costs_;
};

}  // namespace game
