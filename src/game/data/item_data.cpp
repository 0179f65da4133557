/*
 * Works out what an item does and shows, counts how many the realm owns, and converts between
 * coins. AddStock and SubStock first ask RefusesStock whether the item is counted elsewhere; then
 * AddStock applies the upper limit and SubStock the lower one. The coin conversions share one
 * table of worth in copper and differ only in the target coin.
 */
#include "game/data/item_data.h"

#include <algorithm>
#include <climits>

#include "base/config.h"
#include "base/list_util.h"
#include "base/log.h"
#include "base/random.h"
#include "game/data/data_cache.h"
#include "game/data/define.h"
#include "game/data/param.h"

namespace game {

bool ItemData::IsCoinItem() const { return Contains(COIN_ITEM_TYPES, type); }

bool ItemData::isTargetPlatform() const {
    // An item with none of the three platform flags is for no platform.
    return Check(FLAG_ANY_PLATFORM) ||
           (Check(FLAG_ANDROID) && Config::APPLI_TYPE == Config::APPLITYPE_ANDROID) ||
           (Check(FLAG_IOS) && Config::APPLI_TYPE == Config::APPLITYPE_IPHONE);
}

int ItemData::GetRandomBonusValue() const {
    // A fixed bonus needs only the minimum: with 10 and the default maximum 0 the result is 10.
    return bonusMinValue < bonusMaxValue ? Random::Rand(bonusMinValue, bonusMaxValue)
                                         : bonusMinValue;
}

bool ItemData::IsGrobalEffect() const {
    // The category must be tested first, because the same number has several meanings: 0 is HP for
    // all in one category and life for all in another.
    switch (bonusCategory) {
        case BONUS_CATEGORY_RECOVERY:
            return bonusType == BONUS_TYPE_RCV_HP_ALL || bonusType == BONUS_TYPE_RCV_MP_ALL ||
                   bonusType == BONUS_TYPE_RCV_STAMINA_ALL;
        case BONUS_CATEGORY_LIFE_UP:
            return bonusType == BONUS_TYPE_LIFE_UP_ALL;
        case BONUS_CATEGORY_COMMAND:
            // Accepts 0 and 2 to 7. A command added after the last one would not be covered.
            return bonusType >= BONUS_TYPE_CMD_GO_TOWN_ALL &&
                   bonusType <= BONUS_TYPE_CMD_WASTELAND_RECOVERY &&
                   bonusType != BONUS_TYPE_CMD_GO_TOWN;
        case BONUS_CATEGORY_FILL_POINT:
        case BONUS_CATEGORY_EXP_PRESENT:
            return true;
        default:
            return false;
    }
}

const char* ItemData::GetIconTag() const {
    switch (type) {
        case TYPE_DIA:
            return Param::PicKeys[Param::Coin];
        case TYPE_POINT_GRASS:
            return Param::PicKeys[Param::Grass];
        case TYPE_POINT_WOOD:
            return Param::PicKeys[Param::Wood];
        case TYPE_POINT_FOOD:
            return Param::PicKeys[Param::Food];
        case TYPE_POINT_IRON:
            return Param::PicKeys[Param::Iron];
        case TYPE_POINT_MAGIC_STONE:
            return Param::PicKeys[Param::MagicStone];
        case TYPE_COIN_COPPER:
            return Param::PicKeys[Param::CopperCoin];
        case TYPE_COIN_SILVER:
            return Param::PicKeys[Param::SilverCoin];
        case TYPE_COIN_GOLD:
            return Param::PicKeys[Param::GoldCoin];
        case TYPE_FRIEND_TICKET:
            return "ticket4";
        case TYPE_JOB_TICKET:
            return "ticket0";
        case TYPE_EQUIP_TICKET:
            return "ticket1";
        case TYPE_CHIP_TICKET:
            return "ticket2";
        case TYPE_ITEM_TICKET:
            return "ticket3";
        default:
            return "";
    }
}

int ItemData::maxStock() const {
    return category == CATEGORY_ITEM || category == CATEGORY_TICKET ? INT_MAX : 999;
}

bool ItemData::RefusesStock() const {
    // Coins are refused by type, whatever their category; other items only when they are in
    // CATEGORY_ITEM.
    if (!IsCoinItem() && category != CATEGORY_ITEM) return false;
    Log::Info(fmt::format("'{}' is kept by the towns, not by the realm", name));
    return true;
}

void ItemData::AddStock(int num) {
    if (RefusesStock()) return;
    // Comes after the refusal, so an item kept by the towns is not marked as found here.
    if (isUnfound()) Find(true);
    // Add in 64 bits, because a ticket's limit is INT_MAX and an int sum could overflow before
    // std::min cuts it. With a limit of 999, 990 plus 20 gives 999.
    stock_ = int(std::min<int64_t>(int64_t(stock_) + num, maxStock()));
}

void ItemData::SubStock(int num) {
    // Taking more than there is leaves 0 and reports nothing, so a caller that needs the full
    // amount must look at stock first.
    if (!RefusesStock()) stock_ = std::max(stock_ - num, 0);
}

void ItemData::NewGame() {
    stock_ = initNum;
    if (Check(FLAG_INIT_FIND)) Find(true);
}

ItemData* ItemData::GoldCoinItem() { return DataCache::goldCoin(); }
ItemData* ItemData::SilverCoinItem() { return DataCache::silverCoin(); }
ItemData* ItemData::CopperCoinItem() { return DataCache::copperCoin(); }
List<ItemData*> ItemData::EnumerateCoinItem() {
    return {GoldCoinItem(), SilverCoinItem(), CopperCoinItem()};
}

std::optional<ItemData::CoinType> ItemData::ItemDataToCoinType(const ItemData& item) {
    switch (item.type) {
        case TYPE_COIN_GOLD:
            return Gold;
        case TYPE_COIN_SILVER:
            return Silver;
        case TYPE_COIN_COPPER:
            return Copper;
        default:
            return std::nullopt;
    }
}

std::optional<ItemData::CoinType> ItemData::ParamIdToCoinType(int paramId) {
    switch (paramId) {
        case Param::GoldCoin:
            return Gold;
        case Param::SilverCoin:
            return Silver;
        case Param::CopperCoin:
            return Copper;
        default:
            return std::nullopt;
    }
}

namespace {

// In copper coins; index: CoinType
constexpr int kWorth[] = {Define::SILVER_COIN_RATE_GOLD * Define::COPPER_COIN_RATE_SILVER,
                          Define::COPPER_COIN_RATE_SILVER, 1};

int Exchange(int from, int to, int value, bool roundUp) {
    // Only the source is checked, because the target is a fixed CoinType in the three methods
    // below. A bad source returns the amount unchanged, with or without DEBUG.
    if (from < 0 || from > ItemData::Copper) {
        if (Config::DEBUG) Log::Println("不正な通貨が使われています。");
        return value;
    }
    // Toward a coin of equal or lower worth the result is exact: at 25 to 1, 2 gold become 2 * 625
    // = 1250 copper.
    if (kWorth[from] >= kWorth[to]) return value * (kWorth[from] / kWorth[to]);
    int coinsForOne = kWorth[to] / kWorth[from];
    // 30 copper are 1 silver with 5 left over, so the result is 1, or 2 with roundUp. 50 copper
    // are 2 silver in both cases.
    return value / coinsForOne + (roundUp && value % coinsForOne != 0);
}

}  // namespace

int ItemData::ExchangeGoldCoin(int coinType, int value, bool roundUp) {
    return Exchange(coinType, Gold, value, roundUp);
}
int ItemData::ExchangeSilverCoin(int coinType, int value, bool roundUp) {
    return Exchange(coinType, Silver, value, roundUp);
}
int ItemData::ExchangeCopperCoin(int coinType, int value, bool roundUp) {
    return Exchange(coinType, Copper, value, roundUp);
}

}  // namespace game
