#pragma once
#include <cstdint>

#include "base/list.h"
#include "game/game.h"

namespace game {
enum class BalloonFlags : int64_t;
struct BalloonData;
struct EquipData;
struct ItemData;
struct JobData;
struct MapChipData;
struct SkillData;

// Records with a special role in the rules. They are found by type, category or flag. Each search
// runs only once. Null: the table has no such record.
namespace DataCache {

const List<MapChipData*>& groundData();                      // every ground chip
const List<BalloonData*>& linesFor(BalloonFlags situation);  // all that people can say
MapChipData* sideData();
MapChipData* hideData();
MapChipData* burnmarkData();
MapChipData* tolliverDungeon();
JobData* kingData();
EquipData* emptyWeapon();
EquipData* emptyShield();
EquipData* emptyBody();
EquipData* emptyHead();
EquipData* emptyAccessory();
EquipData* hammer();
ItemData* friendTicket();
ItemData* jobTicket();
ItemData* equipTicket();
ItemData* chipTicket();
ItemData* itemTicket();
ItemData* copperCoin();
ItemData* silverCoin();
ItemData* goldCoin();
SkillData* bowNormalAttack();
SkillData* gunNormalAttack();

void Clear();  // after other tables were loaded

}  // namespace DataCache
}  // namespace game
