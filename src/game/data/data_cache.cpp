/*
 * Finds records with a special role in the tables of Data and remembers pointers to them. Each
 * function keeps its result in static variables together with the generation in which it was
 * found. Clear only raises the shared generation number; each function notices the difference at
 * its next call and searches again. The records still belong to the tables.
 */
#include "game/data/data_cache.h"

#include <map>

#include "game/data/balloon_data.h"
#include "game/data/data.h"
#include "game/data/equip_data.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/skill_data.h"

namespace game {
namespace {

int generation = 0;  // increases when the tables change

// The generation of -1 differs from the starting value 0, so a new entry counts as outdated.
template <class T>
struct Kept {
    T* record = nullptr;
    int generation = -1;
};

// Searches if nothing is kept or the tables have changed since. A null result doesn't count as
// kept: while no record fits, each call searches again.
template <class T, class Test>
T* First(Kept<T>& kept, const Table<T>& table, Test test) {
    if (!kept.record || kept.generation != generation) kept = {table.First(test), generation};
    return kept.record;
}

}  // namespace

// Must follow a replacement of the tables, or the functions go on returning records found in the
// earlier ones. Nothing is searched or freed here.
void DataCache::Clear() { generation++; }

// The same list is refilled after Clear, so a reference from an earlier call then shows the new
// contents.
const List<MapChipData*>& DataCache::groundData() {
    static List<MapChipData*> chips;
    static int from = -1;
    if (from != generation) {
        from = generation;
        chips.clear();
        for (MapChipData& chip : Data::mapChipData)
            if (chip.type == MapChipData::TYPE_TERRAIN &&
                chip.category == MapChipData::CATEGORY_GROUND)
                chips.push_back(&chip);
    }
    return chips;
}

// Builds one list for each situation at its first request. Adding another situation doesn't move
// the lists in a std::map, so returned references stay valid until the first call after Clear,
// which destroys the lists.
const List<BalloonData*>& DataCache::linesFor(BalloonFlags situation) {
    static std::map<BalloonFlags, List<BalloonData*>> lines;
    static int from = -1;
    // exchange stores the current generation and returns the previous one, so the comparison is
    // true just once after each change.
    if (std::exchange(from, generation) != generation) lines.clear();
    auto [known, isNew] = lines.try_emplace(situation);
    // The entry exists even if no line fits, so an empty result is not searched for again.
    if (isNew)
        for (BalloonData& line : Data::balloonData)
            if (line.CheckFlag(situation)) known->second.push_back(&line);
    return known->second;
}

// Each use defines a function with its own static Kept. R shortens the enum names in the
// condition, and conditions that don't need it are the reason for maybe_unused.
#define FIRST(Record, name, table, ...)                            \
    Record* DataCache::name() {                                    \
        static Kept<Record> kept;                                  \
        return First(kept, Data::table, [](const Record& record) { \
            using R [[maybe_unused]] = Record;                     \
            return __VA_ARGS__;                                    \
        });                                                        \
    }

// Weapons are recognized by category, the other equipment parts by type. Tickets must pass
// IsTicket() as well as match the type, while coins need only the type.
FIRST(MapChipData, sideData, mapChipData, record.type == R::TYPE_SIDE)
FIRST(MapChipData, hideData, mapChipData, record.type == R::TYPE_HIDE)
FIRST(MapChipData, burnmarkData, mapChipData, record.type == R::TYPE_BURNMARK)
FIRST(MapChipData, tolliverDungeon, mapChipData, record.category == R::CATEGORY_DUNGEON_TOLLIVER)
FIRST(JobData, kingData, jobData, record.isKing())

FIRST(EquipData, emptyWeapon, equipData,
      record.category == R::CATEGORY_WEAPON && record.Check(R::FLAG_EMPTY))
FIRST(EquipData, emptyShield, equipData,
      record.type == R::TYPE_SHIELD && record.Check(R::FLAG_EMPTY))
FIRST(EquipData, emptyBody, equipData, record.type == R::TYPE_BODY && record.Check(R::FLAG_EMPTY))
FIRST(EquipData, emptyHead, equipData, record.type == R::TYPE_HEAD && record.Check(R::FLAG_EMPTY))
FIRST(EquipData, emptyAccessory, equipData,
      record.type == R::TYPE_ACCESSORY && record.Check(R::FLAG_EMPTY))
FIRST(EquipData, hammer, equipData, record.Check(R::FLAG_BUILD))

FIRST(ItemData, friendTicket, itemData, record.IsTicket() && record.type == R::TYPE_FRIEND_TICKET)
FIRST(ItemData, jobTicket, itemData, record.IsTicket() && record.type == R::TYPE_JOB_TICKET)
FIRST(ItemData, equipTicket, itemData, record.IsTicket() && record.type == R::TYPE_EQUIP_TICKET)
FIRST(ItemData, chipTicket, itemData, record.IsTicket() && record.type == R::TYPE_CHIP_TICKET)
FIRST(ItemData, itemTicket, itemData, record.IsTicket() && record.type == R::TYPE_ITEM_TICKET)
FIRST(ItemData, copperCoin, itemData, record.type == R::TYPE_COIN_COPPER)
FIRST(ItemData, silverCoin, itemData, record.type == R::TYPE_COIN_SILVER)
FIRST(ItemData, goldCoin, itemData, record.type == R::TYPE_COIN_GOLD)

FIRST(SkillData, bowNormalAttack, skillData, record.Check(R::FLAG_FOR_BOW_NORMAL_ATTACK))
FIRST(SkillData, gunNormalAttack, skillData, record.Check(R::FLAG_FOR_GUN_NORMAL_ATTACK))

}  // namespace game
