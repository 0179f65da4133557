#include "game/economy/grant.h"

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/progress/my_coin.h"

namespace game::AppData {
namespace {

template <class Record>
bool Store(Record& record, int num) {
    if (record.isUnfound()) record.Find(true);
    record.AddStock(num);
    return true;
}

bool AddCoins(int num) {
    MyCoin::GetInstance().AddCoin(num, MyCoin::LOGTYPE_GAME);
    return true;
}

// Goods and the coins of towns lie in buildings; nobody has built one yet.
bool IsKeptInTowns(const ItemData& item) {
    return item.IsCoinItem() || item.category == ItemData::CATEGORY_ITEM;
}

}  // namespace

bool Grant(GetEventType kind, int id, int num) {
    switch (kind) {
        case GetEventType::Coin:
            return AddCoins(num);
        case GetEventType::Point:
            return id == Param::Coin && AddCoins(num);
        case GetEventType::Chip:
            return Store(Data::mapChipData.Get(id), num);
        case GetEventType::Item: {
            ItemData& item = Data::itemData.Get(id);
            return !IsKeptInTowns(item) && Store(item, num);
        }
        case GetEventType::valuable:
            return Store(Data::valuableData.Get(id), num);
        case GetEventType::Equip:
            return Store(Data::equipData.Get(id), num);
        case GetEventType::Skill:
            return Store(Data::skillData.Get(id), num);
    }
    return false;
}

}  // namespace game::AppData
