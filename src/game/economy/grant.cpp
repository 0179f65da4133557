/*
 * Hands out a reward by its kind. Coins, points and town items go through the functions of
 * holdings, while chips, valuables, equipment and skills are counted in their own data records,
 * which have no limit here and so report success.
 */
#include "game/economy/grant.h"

#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"
#include "game/data/valuable_data.h"
#include "game/economy/holdings.h"

namespace game::AppData {
namespace {

template <class Record>
bool Store(Record& record, int num) {
    if (record.isUnfound()) record.Find(true);
    record.AddStock(num);
    return true;
}

}  // namespace

bool Grant(Entity* town, GetEventType kind, int id, int num) {
    switch (kind) {
        case GetEventType::Coin:
            return AddCoin(num), true;
        case GetEventType::Point:
            // AddPoint returns what did not fit. Of 10 points with a rest of 4, some arrived, so
            // this is true; a rest of 10 gives false.
            return AddPoint(id, num, town) < num;
        case GetEventType::Chip:
            return Store(Data::mapChipData.Get(id), num);
        case GetEventType::Item:
            return AddItem(town, Data::itemData.Get(id), num) < num;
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
