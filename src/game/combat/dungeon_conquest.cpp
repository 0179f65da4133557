/*
 * Fills the floors of a cave with monsters and chests, and tells what a party costs, how far it
 * has come and which cell beside the cave it uses. PlaceDungeonObjects draws from the tables of
 * data() and hands each thing to Place, which keeps dungeonObjectQueue sorted by distance. The
 * data is looked up by dataId at each call, so dataId and level must be set before a floor is
 * filled.
 */
#include "game/combat/dungeon_conquest.h"

#include <algorithm>

#include "base/numbers.h"
#include "base/random.h"
#include "game/combat/dispatch_area_select_system.h"
#include "game/data/data.h"
#include "game/data/dungeon_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/world.h"
#include "game/ecs/worlds.h"
#include "game/map/map_system.h"

namespace game {
namespace {

// Draws a row by its chance. The rows are tried in order, several times if none hits; −1: none.
int Lot(const Ints3& table) {
    constexpr int kRounds = 100;
    if (table.empty()) return -1;
    // Earlier rows have the edge. If two rows each hit one time in two, a round gives the first in
    // 1/2 and the second in 1/4 of cases; the rest goes to another round, so the shares end at 2
    // to 1.
    for (int round = 0; round < kRounds; round++)
        for (const auto& row : table.front())
            if (row.size() >= 2 && row[0] != -1 && Random::Hits(row[1])) return row[0];
    return -1;
}

}  // namespace

const DungeonData& DungeonConquest::data() const { return Data::dungeonData.Get(dataId); }

Entity* DungeonConquest::dungeon() const {
    Entity* e = Worlds::Instance().Main.GetEntity(dungeonId);
    return IsAlive(e) ? e : nullptr;
}

// Takes the first neighbour that has a record and is not water. For a cave at (10, 5) it tries
// (11, 5), (10, 6) and (11, 6), and falls back to (11, 5).
Location DungeonConquest::place() const {
    const Entity* e = dungeon();
    if (!e) return {};
    Location at = At(*e), entrance{at.x + 1, at.y};
    auto& map = e->world().system<MapSystem>();
    for (Location shore : {entrance, Location{at.x, at.y + 1}, Location{at.x + 1, at.y + 1}})
        if (const MapChipData* ground = map.RecordAt(shore);
            ground && ground->category != MapChipData::CATEGORY_WATER)
            return shore;
    return entrance;
}

int DungeonConquest::EntryCost() const {
    constexpr int kEndless = 350;
    return isEndlessDungeon() ? kEndless : 0;
}
int DungeonConquest::CostOf(const Entity& member) const {
    constexpr int kEndless = 8;
    if (isEndlessDungeon()) return kEndless;
    Location at = place();
    return member.hasResident()
               ? DispatchAreaSelectSystem::GetCost(member.resident().town, at.x, at.y, member)
               : 0;
}

int DungeonConquest::progressRate() const {
    return std::clamp(Div(travelDistance * 100, data().distance), 0, 100);
}
bool DungeonConquest::isEndlessDungeon() const { return data().Check(DungeonData::FLAG_ENDLESS); }

// On a floor of 800 pixels, 50 percent becomes x = 75 + 400 = 475. The rate itself is stored too,
// since IsTaken compares rates and not pixels.
void DungeonConquest::Place(GameObject object, int distanceRate) {
    constexpr int kStart = 75, kFloor = 42;
    object.x = kStart + data().distance * distanceRate / 100;
    object.y = kFloor;
    if (object.monster) object.monster->distanceRate = distanceRate;
    if (object.treasure) object.treasure->distanceRate = distanceRate;
    auto& ahead = dungeonObjectQueue;
    // Goes behind things of the same rate; the queue must already be sorted for this search.
    auto next = std::ranges::upper_bound(ahead, object, conquest::GameObjectComparer());
    ahead.insert(next, std::move(object));
}
bool DungeonConquest::IsTaken(int distanceRate) const {
    return std::ranges::any_of(dungeonObjectQueue, [&](const GameObject& object) {
        return object.distanceRate() == distanceRate;
    });
}

// Places things between 10 and 90 percent of the way, at most one every 5 percent. At least `least`
// come, unless there is no room.
template <class Make>
void DungeonConquest::Strew(int rate, int least, int most, Make make) {
    // Another pass follows only while fewer than `least` are placed, but it may go on up to
    // `most`: with 3 and 6, a pass that leaves 2 is followed by one that can add 4. The limit ends
    // the loop when all places are taken or nothing can be drawn.
    constexpr int kPasses = 100;
    int placed = 0;
    for (int pass = 0; pass < kPasses && placed < least; pass++)
        for (int at = 10; at <= 90; at += 5) {
            if (IsTaken(at) || !Random::Hits(rate)) continue;
            std::optional<GameObject> object = make();
            if (!object) continue;
            Place(std::move(*object), at);
            if (++placed == most) break;
        }
}

void DungeonConquest::PlaceDungeonObjects() {
    const DungeonData& floor = data();
    // Stays empty outside endless dungeons, so that the boss below falls back to the one of the
    // floor.
    auto dwellers = [&](int flag) {
        List<int> ids;
        if (isEndlessDungeon())
            for (const MonsterData& monster : Data::monsterData)
                if (monster.terrain == floor.monsterTerrain && monster.Check(flag))
                    ids.push_back(monster.id);
        return ids;
    };
    auto monster = [&](int id) {
        return GameObject::CreateMonster(Data::monsterData.Get(id), level);
    };
    List<int> common = dwellers(MonsterData::FLAG_ENDLESS_MONSTER);
    // Monsters are strewn first; chests get the places that are left. Nothing here empties the
    // queue, so things still in it stay.
    Strew(floor.enemyRate, floor.minEnemyHitCount, floor.maxEnemyHitCount,
          [&]() -> std::optional<GameObject> {
              int id = isEndlessDungeon() ? Random::PickOr(common, -1) : Lot(floor.enemyTable);
              return id == -1 ? std::nullopt : std::optional(monster(id));
          });
    Strew(floor.treasureRate, floor.minTreasureHitCount, floor.maxTreasureHitCount,
          [&]() -> std::optional<GameObject> {
              int id = Lot(floor.treasureTable);
              return id == -1 ? std::nullopt : std::optional(GameObject::CreateTreasure(id));
          });

    GameObject boss = monster(Random::PickOr(dwellers(MonsterData::FLAG_ENDLESS_BOSS), floor.boss));
    boss.monster->flag = conquest::MonsterComponent::FLAG_BOSS;
    // 95 and 100 lie beyond the last place that Strew uses, so these two need no check with
    // IsTaken.
    Place(std::move(boss), 95);
    Place(GameObject::CreateTreasure(floor.rewardTreasure), 100);
}

const DungeonData& DungeonConquest::PickEndless() {
    List<int> ids;
    for (const DungeonData& dungeon : Data::dungeonData)
        if (dungeon.Check(DungeonData::FLAG_ENDLESS)) ids.push_back(dungeon.id);
    return Data::dungeonData.Get(Random::Pick(ids));
}

std::string_view DungeonConquest::ToString2(int state) {
    // The texts stand in the order of State, so a state inserted there needs its text at the same
    // position. Numbers beyond the last text give "---".
    constexpr std::string_view kTexts[] = {
        "何もしていない", "メンバー集合待ち", "進行中",     "敵出現中",
        "戦闘中",         "メンバーの攻撃中", "敵の攻撃中", "メンバーがやられた",
        "敵がやられた",   "メンバー交代中",   "宝箱取得中", "敗北",
        "勝利",           "討伐完了中",       "切り替え中",
    };
    return state >= 0 && state < int(std::size(kTexts)) ? kTexts[state] : "---";
}

std::string DungeonConquest::ToString() const {
    return fmt::format(
        "id : {}|state : {}|dataId : {}|dungeonId : {}|level : {}|"
        "travelDistance : {}|memberIds : {}|progressRate : {}|",
        id, ToString2(state), dataId, dungeonId, level, travelDistance, fmt::join(memberIds, " "),
        progressRate());
}

}  // namespace game
