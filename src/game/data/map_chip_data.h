/*
 * Describes one kind of map chip: how it is drawn, placed and turned, and which special role it
 * has. Two separate classifications, type and category, sort the chips, and the many yes/no
 * questions look at category. Rules that are not in the chip's own columns sit in a facility or
 * terrain record, chosen by relatedDataType together with relatedDataId. The facility in turn
 * leads to the wall and holds the stock, so calls that change stock on a chip really change
 * another table.
 */
#pragma once
#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {
// Forward declarations are enough because the methods return references; code that reads the
// records needs their own headers.
struct FacilityData;
struct TerrainData;
struct WallData;

struct MapChipData : BaseData, IName, IStock, IPrice, IGroup, IRank, ICraft {
    // The explicit values keep gaps in the numbers: 13 is followed by 16, 25 by 27, 28 by 30 and
    // 32 by 100. The column's default 0 is not a named type.
    enum Type : int {
        TYPE_SIDE = 1,
        TYPE_PLANT,
        TYPE_ORE,
        TYPE_LAND,
        TYPE_ENTRANCE,
        TYPE_FLOOR,
        TYPE_FURNITURE,
        TYPE_MATERIAL,
        TYPE_BRIDGE,
        TYPE_TERRAIN,
        TYPE_COMMAND,
        TYPE_TERRAIN_BOUNDARY,
        TYPE_TOWNHALL_BOUNDARY,
        TYPE_LAND_BOUNDARY = 16,
        TYPE_BUILDING,
        TYPE_FARMING,
        TYPE_WAREHOUSE,
        TYPE_ROAD,
        TYPE_DOOR,
        TYPE_BARRIER,
        TYPE_RESERVOIR,
        TYPE_DANGEON,
        TYPE_FLAG,
        TYPE_PASTURE = 27,
        TYPE_BARRIER_ENTRANCE,
        TYPE_CONSTRUCTION = 30,
        TYPE_HIDE,
        TYPE_BURNMARK,
        TYPE_HOUSE = 100,
        TYPE_ROAD_WAY,
    };
    // Counts from 0 without gaps, so a name inserted in the middle renumbers those after it. The
    // default 0 is CATEGORY_GROUND, a real category.
    enum Category : int {
        CATEGORY_GROUND,
        CATEGORY_LAND,
        CATEGORY_ENTRANCE,
        CATEGORY_HOME_FLOOR,
        CATEGORY_FURNITURE,
        CATEGORY_CARPET,
        CATEGORY_BRIDGE,
        CATEGORY_WATER,
        CATEGORY_GRASS,
        CATEGORY_SAND,
        CATEGORY_ROCK,
        CATEGORY_SNOW,
        CATEGORY_SWAMP,
        CATEGORY_VOLCANO,
        CATEGORY_DUNGEON_FLOOR,
        CATEGORY_LAND_BOUNDARY,
        CATEGORY_TOWER,
        CATEGORY_WAREHOUSE,
        // For farms, terrainData looks at the facility's dataId before the chip's own link.
        CATEGORY_FARM,
        CATEGORY_ROAD,
        CATEGORY_DOOR,
        CATEGORY_BARRIER,
        CATEGORY_RESERVOIR,
        CATEGORY_CONSTRUCTION,
        CATEGORY_HIDE,
        CATEGORY_PASTURE,
        CATEGORY_MATERIAL,
        // GetExplain answers this category and CATEGORY_REPLACE with fixed texts, before it looks
        // at a facility.
        CATEGORY_DESTRUCT,
        CATEGORY_REPLACE,
        CATEGORY_BED,
        CATEGORY_RARE_THING,
        CATEGORY_STORE_SHELF,
        CATEGORY_MONSTER_AWAY,
        CATEGORY_GATE,
        // GetMaxHp takes the terrain's hit points for this category alone.
        // CATEGORY_DUNGEON_TOLLIVER, CATEGORY_DUNGEON_MORVO and CATEGORY_DUNGEON_ENDLESS get
        // theirs from the facility.
        CATEGORY_DUNGEON,
        CATEGORY_TOWN_HALL,
        CATEGORY_ENEMY_BASE,
        CATEGORY_BRIDGE_SIDE,
        CATEGORY_FACILITY,
        CATEGORY_IN_DANGEON,
        CATEGORY_FLAG,
        CATEGORY_BARRIER_ENTRANCE,
        // Separate from CATEGORY_TOWN_HALL, so IsTownHall is false for a chip of this category.
        CATEGORY_TOWN_HALL_TOWER,
        CATEGORY_ENEMY_BASE_TOWER,
        CATEGORY_BURNMARK,
        CATEGORY_STABLE,
        CATEGORY_CART_PARK,
        CATEGORY_TRAINING,
        CATEGORY_PORT,
        CATEGORY_WASTELAND,
        CATEGORY_SIDE,
        CATEGORY_GATEWAY,
        CATEGORY_TOWNHALL_BOUNDARY,
        CATEGORY_TORCH,
        CATEGORY_SIGNBOARD,
        CATEGORY_REGISTER,
        CATEGORY_STUDIO,
        CATEGORY_MATERIAL_PLACE,
        CATEGORY_ENEMY_BARRIER,
        CATEGORY_NIGHT_RENDEZVOUS,
        CATEGORY_STAMINA_PUMP,
        CATEGORY_FEED,
        CATEGORY_MINE,
        CATEGORY_TREASURE_LAB,
        CATEGORY_CONSTRUCTION_RESERVED,
        CATEGORY_PLAZA,
        CATEGORY_LAB,
        CATEGORY_VALUABLESHOP,
        CATEGORY_FRIEND_CENTER,
        CATEGORY_FRIEND_CALL,
        CATEGORY_RANKING,
        CATEGORY_TROPHY,
        CATEGORY_MISSION,
        CATEGORY_BLACKSMITH,
        CATEGORY_CAMPAIGN,
        CATEGORY_JOB,
        CATEGORY_MATRIAL_SHOP,
        CATEGORY_TRIAL_SHOP,
        CATEGORY_LOG_BRIDGE,
        CATEGORY_COIN_BOX,
        CATEGORY_COLOSSEUM,
        CATEGORY_INHERIT,
        CATEGORY_MONSTER_FARM,
        CATEGORY_MONSTER_ROOM,
        CATEGORY_MONSTER_HUT,
        CATEGORY_COIN_TRADE,
        CATEGORY_MONSTER_MIX,
        CATEGORY_MONSTER_SHOP,
        CATEGORY_COOKING,
        CATEGORY_DUNGEON_TOLLIVER,
        CATEGORY_DUNGEON_MORVO,
        CATEGORY_DUNGEON_ENDLESS,
        CATEGORY_SLOT_HOUSE,
        CATEGORY_WASTELAND_GUIDE,
        CATEGORY_EXPEDITION_HUT,
        CATEGORY_RELOCATION_SHOP,
        CATEGORY_EQUIP_EXCHANGE,
        CATEGORY_BUYER_SHOP,
        CATEGORY_RECLAIM,
        CATEGORY_ENEMY_GENERATOR,
        CATEGORY_AIR_DEPOT,
        CATEGORY_COLLECTOR_HALL,
        CATEGORY_INSECT_SPOT,
        CATEGORY_FISHING_SPOT,
        CATEGORY_EXHIBITION_SHELF,
        // Must stay last, because its number is then the count of categories.
        CATEGORY_END,
    };
    // One bit per flag, so 3 means placeable and on land only. The bits up to 536870912 are all
    // taken, and a positive int has room for just one more, 1073741824.
    enum Flag : int {
        FLAG_PLACABLE = 1,
        FLAG_LAND_ONLY = 2,
        FLAG_WATER_ONLY = 4,
        FLAG_FLOOR_ONLY = 8,
        FLAG_OVERRIDABLE = 16,
        FLAG_STRAIGHT_SELECT = 32,
        FLAG_RANGE_SELECT = 64,
        FLAG_SOIL_ONLY = 128,
        FLAG_SYNC_ANIMATION = 256,
        FLAG_AMBIENT_NO_EFFECT = 512,
        FLAG_NO_CONSTRUCTION = 1024,
        FLAG_AREA_MERGE = 2048,
        FLAG_INIT_FLOOR = 4096,
        FLAG_NO_TRAFFIC = 8192,
        FLAG_WALL_PLACE = 16384,
        FLAG_INIT_BARRIER = 32768,
        FLAG_OUT_TERRITORY_OK = 65536,
        FLAG_ATTACK_TARGET = 131072,
        FLAG_INVISIBLE_WHEN_BUILD = 262144,
        FLAG_WANDER_TARGET = 524288,
        FLAG_TERRAIN_ONLY = 1048576,
        FLAG_PARAMETER = 2097152,
        FLAG_SELECTABLE = 4194304,
        FLAG_INIT_FIND = 8388608,
        FLAG_MINING = 16777216,
        FLAG_NO_DESTRUCT = 33554432,
        FLAG_WALKING_HEIGHT_IGNORE = 67108864,
        FLAG_AVAILABLE = 134217728,
        FLAG_TOWN_HALL_WAREHOUSE = 268435456,
        FLAG_REPLACE_ONLY = 536870912,
    };
    // TAB_1 is 0, so the numbers are one lower than the names; TAB_END is 4, the number of tabs.
    enum Tab : int { TAB_1, TAB_2, TAB_3, TAB_4, TAB_END };
    // Tells which table relatedDataId belongs to. Id 5 is a facility with value 1 and a terrain
    // with value 2, so the two columns must be changed together.
    enum RelatedDataType : int { RELATED_DATA_NONE, RELATED_DATA_FACILITY, RELATED_DATA_TERRAIN };
    enum Layer : int { LAYER_BOTTOM, LAYER_MIDDLE, LAYER_TOP };
    // The values are not the number of directions: 0, 1 and 2 stand for 1, 2 and 4, and GetMaxDir
    // converts them.
    enum Rotation : int { ROTATION_NONE, ROTATION_2_WAY, ROTATION_4_WAY };
    // The direction in which it shows its face to the player. The yard of a hall fits only one.
    int FrontDirection() const { return rotation == ROTATION_4_WAY && !IsTownHall() ? 2 : 0; }

    // Columns
    int type = 0, category = 0, tab = 0, sortId = 0, gachaEarnNum = 0, res = 0, img = 0, seb = 0,
        frame = 0, iconU = 0, iconV = 0, relatedDataType = 0, relatedDataId = 0, height = 0,
        movementCost = 0, targetCost = 0, layer = 0, rotation = 0, sizeWidth = 0, sizeHeight = 0,
        unitWidth = 0, unitHeight = 0, moveSpeedRate = 0;

    // Records in other tables with more rules for this chip. If there is none, the null record of
    // that table.
    FacilityData& facilityData() const;
    // Read-only, unlike facilityData, whose record must stay changeable for AddStock and SubStock.
    const TerrainData& terrainData() const;
    const WallData& wallData() const;
    // Gives 0 when relatedDataId is -1, without asking for a terrain.
    int harvestHpMax() const;
    int GetMaxHp(int limitLevel) const;
    const std::string& GetExplain() const;

    // The flag is a negative one, so a chip with no flags set does need construction.
    bool needsConstruction() const { return !Check(FLAG_NO_CONSTRUCTION); }
    int GetMaxDir() const;  // number of directions
    // Takes a category number and not a record, so it can be used when no chip is at hand.
    static bool IsShelfForStore(int category) {
        return category == CATEGORY_STORE_SHELF || category == CATEGORY_EXHIBITION_SHELF;
    }

    // The record with the lowest id; null or −1 if there is none.
    static MapChipData* FirstDataTypeOf(int type);
    static int FirstIdTypeOf(int type);
    static MapChipData* FirstDataCategoryOf(int category);
    static MapChipData* FirstDataFlagOf(int flag);
    static int FirstIdOf(int type, int category);

    // This test and those after it compare category and ignore type. Each names a different
    // category, so at most one of them is true for a chip.
    bool IsTownHall() const { return category == CATEGORY_TOWN_HALL; }
    bool IsValuableShop() const { return category == CATEGORY_VALUABLESHOP; }
    bool IsFriendCenter() const { return category == CATEGORY_FRIEND_CENTER; }
    bool IsRankBoard() const { return category == CATEGORY_RANKING; }
    bool IsTrophy() const { return category == CATEGORY_TROPHY; }
    bool IsMissoin() const { return category == CATEGORY_MISSION; }
    bool IsBlacksmith() const { return category == CATEGORY_BLACKSMITH; }
    bool IsCampaign() const { return category == CATEGORY_CAMPAIGN; }
    bool IsJobShop() const { return category == CATEGORY_JOB; }
    bool IsMaterialShop() const { return category == CATEGORY_MATRIAL_SHOP; }
    bool IsTrialShop() const { return category == CATEGORY_TRIAL_SHOP; }
    bool IsColosseum() const { return category == CATEGORY_COLOSSEUM; }
    bool IsInherrit() const { return category == CATEGORY_INHERIT; }
    bool IsMonterFarm() const { return category == CATEGORY_MONSTER_FARM; }
    bool IsCoinTrade() const { return category == CATEGORY_COIN_TRADE; }
    bool IsMonterMix() const { return category == CATEGORY_MONSTER_MIX; }
    bool IsMonterShop() const { return category == CATEGORY_MONSTER_SHOP; }
    bool IsTolliverDungeon() const { return category == CATEGORY_DUNGEON_TOLLIVER; }
    bool IsMorvoDungeon() const { return category == CATEGORY_DUNGEON_MORVO; }
    bool IsDungeonEndless() const { return category == CATEGORY_DUNGEON_ENDLESS; }
    bool IsSlotHouse() const { return category == CATEGORY_SLOT_HOUSE; }
    bool IsRelocationShop() const { return category == CATEGORY_RELOCATION_SHOP; }
    bool IsEquipExchange() const { return category == CATEGORY_EQUIP_EXCHANGE; }
    bool IsBuyerShop() const { return category == CATEGORY_BUYER_SHOP; }
    bool IsCollectorHall() const { return category == CATEGORY_COLLECTOR_HALL; }

    // Stock, price and crafting come from its facility.
    int stock() const override;
    // Another chip linked to the same facility sees the change at once: two chips with facility 7
    // share one stock.
    void AddStock(int value) override;
    void SubStock(int value) override;
    int GetPrice(SellTarget target) const override;
    int CraftTimeSec() const override;
    int CraftTermStudioLevel() const override;
    int CraftTermIntelligence() const override;
    // The chip's own Flag list has no bit for this, so the facility's flags decide.
    bool IsCraftable() const override;

    void NewGame() override;
    // The base data comes first, then craftCount_, in saving and in loading. Stock is not written
    // here, because it belongs to the facility.
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(craftCount_);
    }
};

}  // namespace game
