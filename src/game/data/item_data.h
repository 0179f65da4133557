/*
 * Joins an item's table columns with the few numbers that change in play, such as stock and
 * purchases. The column bonusCategory decides how bonusType is read, while category and type
 * decide whether the realm counts the item and how many it can hold. NewGame sets the starting
 * stock, and Saved writes the changing numbers after the base data.
 */
#pragma once
#include <optional>

#include "game/data/base_data.h"
#include "game/data/traits.h"

namespace game {

struct ItemData : BaseData,
                  IName,
                  IStock,
                  IPrice,
                  IGroup,
                  IRank,
                  OwnCraft,
                  ICopperCoinExchange,
                  IThrow {
    // Stock rules depend on this: AddStock refuses CATEGORY_ITEM, tickets may go up to INT_MAX,
    // and the rest, coins apart, stop at 999.
    enum Category : int {
        CATEGORY_BONUS,
        CATEGORY_BILLING,
        CATEGORY_DIA,
        CATEGORY_POINT,
        CATEGORY_GLOBAL_ITEM,
        CATEGORY_ITEM,
        CATEGORY_TICKET,
    };
    // Coins run from copper to gold here, the reverse of CoinType, so convert with
    // ItemDataToCoinType and not by subtraction.
    enum Type : int {
        TYPE_ITEM,
        TYPE_FOOD,
        TYPE_MORVO_CLUB,
        TYPE_TAPJOY,
        TYPE_SHARE,
        TYPE_REVIEW,
        TYPE_CONSUME,
        TYPE_SUBSCRIPTION,
        TYPE_DIA,
        TYPE_POINT_GRASS,
        TYPE_POINT_WOOD,
        TYPE_POINT_FOOD,
        TYPE_POINT_IRON,
        TYPE_POINT_MAGIC_STONE,
        TYPE_POINT_STAMINA,
        TYPE_COIN_COPPER,
        TYPE_COIN_SILVER,
        TYPE_COIN_GOLD,
        TYPE_FRIEND_TICKET,
        TYPE_JOB_TICKET,
        TYPE_EQUIP_TICKET,
        TYPE_CHIP_TICKET,
        TYPE_ITEM_TICKET,
    };
    enum BonusCategory : int {
        BONUS_CATEGORY_NONE,
        BONUS_CATEGORY_GET,
        BONUS_CATEGORY_EXP_GET,
        BONUS_CATEGORY_RECOVERY,
        BONUS_CATEGORY_LIFE_UP,
        BONUS_CATEGORY_COMMAND,
        BONUS_CATEGORY_LEVEL_LIMIT_UP,
        BONUS_CATEGORY_FILL_POINT,
        BONUS_CATEGORY_EXP_PRESENT,
        BONUS_CATEGORY_SKILL,
    };
    // Kinds of effects. Each bonus category has its own numbers, starting with 0.
    enum { BONUS_TYPE_ITEM, BONUS_TYPE_COIN };
    enum {
        BONUS_TYPE_3_PARAMETERS = 31,
        BONUS_TYPE_4_PARAMETERS,
        BONUS_TYPE_5_PARAMETERS,
        BONUS_TYPE_ALL_PARAMETERS,
    };
    // The values for all residents are 0, 2 and 4. IsGrobalEffect lists them by name, so a new one
    // must be added there too.
    enum {
        BONUS_TYPE_RCV_HP_ALL,
        BONUS_TYPE_RCV_HP,
        BONUS_TYPE_RCV_MP_ALL,
        BONUS_TYPE_RCV_MP,
        BONUS_TYPE_RCV_STAMINA_ALL,
        BONUS_TYPE_RCV_STAMINA,
    };
    enum { BONUS_TYPE_LIFE_UP_ALL, BONUS_TYPE_LIFE_UP, BONUS_TYPE_LIFE_UNLIMITED };
    // IsGrobalEffect tests these as a range, so a command for one resident placed inside it counts
    // as global unless it is excluded there.
    enum {
        BONUS_TYPE_CMD_GO_TOWN_ALL,
        BONUS_TYPE_CMD_GO_TOWN,
        BONUS_TYPE_CMD_WAKE_UP_ALL,
        BONUS_TYPE_CMD_BUILD_SKIP,
        BONUS_TYPE_CMD_RCV_ENERGY,
        BONUS_TYPE_CMD_RESIDENT_SPEED_UP,
        BONUS_TYPE_CMD_AURA,
        BONUS_TYPE_CMD_WASTELAND_RECOVERY,
    };
    // Explicit values keep the gaps: 17 has no name, and 22 is followed by 34. Without the 18, INT
    // and the four names after it would move down by one.
    enum {
        BONUS_TYPE_LV_LIMIT_HP = 10,
        BONUS_TYPE_LV_LIMIT_MP,
        BONUS_TYPE_LV_LIMIT_ENERGY,
        BONUS_TYPE_LV_LIMIT_AGL,
        BONUS_TYPE_LV_LIMIT_DEF,
        BONUS_TYPE_LV_LIMIT_SPD,
        BONUS_TYPE_LV_LIMIT_LUCK,
        BONUS_TYPE_LV_LIMIT_INT = 18,
        BONUS_TYPE_LV_LIMIT_DEX,
        BONUS_TYPE_LV_LIMIT_GAT,
        BONUS_TYPE_LV_LIMIT_MOVE,
        BONUS_TYPE_LV_LIMIT_LOVE,
        BONUS_TYPE_LV_LIMIT_ALL = 34,
    };
    enum {
        BONUS_TYPE_FILL_POINT_ALL,
        BONUS_TYPE_FILL_POINT_GRASS,
        BONUS_TYPE_FILL_POINT_WOOD,
        BONUS_TYPE_FILL_POINT_FOOD,
        BONUS_TYPE_FILL_POINT_IRON,
        BONUS_TYPE_FILL_POINT_MAGIC_STONE,
    };
    enum { BONUS_TYPE_SKILL_SLOT_EXTEND };
    enum EggBonusType : int {
        EGG_BONUS_TYPE_ATK,
        EGG_BONUS_TYPE_DEF,
        EGG_BONUS_TYPE_AVG,
        EGG_BONUS_TYPE_SP,
        EGG_BONUS_TYPE_ALL,
    };
    // Each value is one bit, so a record can carry several: 96 is Android and iOS.
    enum Flag : int {
        FLAG_INIT_FIND = 1,
        FLAG_VISITOR_OK = 2,
        FLAG_SELL_ONLY_ONCE = 4,
        FLAG_PRICE_RAISE = 8,
        FLAG_ANY_PLATFORM = 16,
        FLAG_ANDROID = 32,
        FLAG_IOS = 64,
        FLAG_CRAFTABLE = 128,
        FLAG_SHOP_SALE = 256,
        FLAG_SELECT_TOWN_WHEN_GET = 512,
        FLAG_COOKED_GOODS = 1024,
        FLAG_UNUSEABLE = 2048,
        FLAG_BOSS_BATTLE_USEABLE = 4096,
        FLAG_TOOL = 8192,
        FLAG_FOOD = 16384,
        FLAG_MULTIPLE_USABLE = 32768,
        FLAG_HARVEST = 65536,
        FLAG_TRANSPORT_FOOD = 131072,
        FLAG_TRANSPORT_EXCEPT_FOOD = 262144,
    };
    // Runs from the highest worth to the lowest. The table of worth is indexed by it, and the
    // exchange takes Copper as the last valid number, so a new coin must fit both.
    enum CoinType : int { Gold, Silver, Copper };
    // A coin type that is not listed here is not a coin for IsCoinItem, and so is not refused as
    // one by AddStock.
    static constexpr int COIN_ITEM_TYPES[] = {TYPE_COIN_GOLD, TYPE_COIN_SILVER, TYPE_COIN_COPPER};

    // Columns
    int category = 0, type = 0, sortId = 0, craftGroup = 0, requireLevel = 0, iconU = 0, iconV = 0,
        currency = 0;
    Ints prices;
    std::string explain, explain2;
    int bonusCategory = 0, bonusType = 0, bonusMinValue = 0, bonusMaxValue = 0, eggBonusType = 0,
        eggBonusValue = 0, eggBonusExp = 0, eggBonusTime = 0, relatedDataId = 0;
    std::string billingId;
    // Starting stock; NewGame copies it without applying maxStock.
    int initNum = 0;

    bool IsTicket() const { return category == CATEGORY_TICKET; }
    bool IsFood() const { return type == TYPE_FOOD; }
    bool IsCoinItem() const;
    bool IsRequiredSelectTownWhenGet() const { return Check(FLAG_SELECT_TOWN_WHEN_GET); }
    bool isCoinShopItem() const { return Check(FLAG_SHOP_SALE); }
    bool isTargetPlatform() const;
    int GetRandomBonusValue() const;
    bool IsGrobalEffect() const;     // for all residents, not for one
    const char* GetIconTag() const;  // name of its icon; may be empty

    // Depends on purchases and not on stock, so it stays true after the item is used up.
    bool purcahsed() const { return purchaseCount_ > 0; }
    void AddPurchaseCount() { ++purchaseCount_; }

    // Do not use these for coins and items of category 5: towns store them.
    int stock() const override { return stock_; }
    int maxStock() const override;
    void AddStock(int num) override;
    void SubStock(int num) override;
    // The column prices needs an entry for this target, because the index is not checked.
    int GetPrice(SellTarget target) const override { return prices[size_t(target)]; }
    bool IsCraftable() const override { return Check(FLAG_CRAFTABLE); }

    // Coins: 1 gold is 25 silver, 1 silver is 25 copper.
    static ItemData* GoldCoinItem();
    static ItemData* SilverCoinItem();
    static ItemData* CopperCoinItem();
    static List<ItemData*> EnumerateCoinItem();
    static std::optional<CoinType> ItemDataToCoinType(const ItemData& item);
    static std::optional<CoinType> ParamIdToCoinType(int paramId);
    // coinType names the coin that value is counted in, not the coin of the result.
    static int ExchangeGoldCoin(int coinType, int value, bool roundUp);  // returns gold coins
    static int ExchangeSilverCoin(int coinType, int value, bool roundUp);
    // Copper has the lowest worth, so the result is exact and roundUp changes nothing.
    static int ExchangeCopperCoin(int coinType, int value, bool roundUp);

    void NewGame() override;
    // Saving and loading must use the same order, or values end up in the wrong fields.
    void Saved(auto& io) {
        BaseData::Saved(io);
        io(stock_, purchaseCount_, craftCount_, isThrowingLocked);
    }

  private:
    // Writes a log line when it returns true, so it is not a silent test.
    bool RefusesStock() const;
    int stock_ = 0, purchaseCount_ = 0;
};

}  // namespace game
