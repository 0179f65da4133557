/*
 * Equips the current town for keeping monsters and lets growing eggs hatch at once. KeepMonsters
 * does the main work: it puts up buildings through Place, fills the egg boxes, adds food and
 * coins, and sends three monsters to the farm. KeepMonstersHere and RipenEggs are its menu side
 * and act only on the decide key. Place looks at the land again at each call, so the order of the
 * calls decides which building gets the cells nearest to the town hall.
 */
#include "game/debug/monster_rows.h"

#include <algorithm>

#include "base/cell_util.h"
#include "base/errors.h"
#include "game/ai/character_factories.h"
#include "game/combat/monster_system.h"
#include "game/common/clock.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/event_data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/debug/debug_form.h"
#include "game/economy/holdings.h"
#include "game/economy/warehouse_system.h"
#include "game/ecs/components/egg_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/map/map_system.h"
#include "game/progress/event_scripts.h"
#include "game/town/town_system.h"
#include "game/view/camera_scroll_system.h"
#include "game/view/toast.h"

namespace game {
namespace {

// Ids of records in content/tables
enum : int { kGoodsStore = 149, kEggBox = 150, kSilverBox = 211, kHut = 215 };
enum : int { kBread = 20, kCheese = 21, kHoneyCake = 25, kHeatherTea = 28 };
enum : int { kWoollyEgg = 0, kGaleRam = 0, kPuffling = 12, kThistleHog = 28 };

// Tests the square around a cell; with around = 2 it is 5 by 5 and starts at x - 2, y - 2. One
// unsuitable cell rejects the place.
bool HasRoom(World& world, const MapChipData& chip, Location at, int around) {
    int side = 2 * around + 1;
    return std::ranges::all_of(
        CellUtil::GetRect(at.x - around, at.y - around, side, side, false), [&](Location cell) {
            return ChipPlaceSystem::CheckPlace(world, cell.x, cell.y, 0, &chip);
        });
}

// Places it as near to the town hall as possible. If there is enough space, up to `around` cells on
// each side stay free.
Entity& Place(World& world, int id, int around = 0, int dir = Direction::UP) {
    auto& towns = world.system<TownSystem>();
    const MapChipData& chip = Data::mapChipData.Get(id);
    std::vector<Location> land;
    for (Location at : towns.EnumerateLocationsOfTownTerritory())
        if (towns.SearchTown(at.x, at.y) == towns.currentTown()) land.push_back(at);
    Location hall = At(*towns.currentTown()->town().townhall);
    // Being stable, the sort keeps cells of equal distance in the order of enumeration, so the
    // same land leads to the same choice.
    std::ranges::stable_sort(land, {}, [hall](Location at) { return Distance(at, hall); });
    // The margin shrinks only after all the land has failed with it: for 2 the rounds are 2, 1 and
    // 0. A wide place far away thus wins over a narrow one nearby. PlaceChip can still refuse a
    // cell that passed HasRoom, and then the search goes on.
    for (; around >= 0; around--)
        for (Location at : land)
            if (HasRoom(world, chip, at, around) &&
                ChipPlaceSystem::PlaceChip(world,
                                           {.xi = at.x, .yi = at.y, .dir = dir, .chip = &chip}))
                return *MapSystem::GetMapChip(world, at.x, at.y, true);
    throw MorvoException("場所がありません。");
}

void SendToFarm(World& world, int kind, int rank, int level) {
    Entity* monster =
        world.CreateAllyMonster({.id = kind,
                                 .at = Vector3{},
                                 .dir = 1,
                                 .rank = rank,
                                 .level = level,
                                 .maxLevel = MonsterSystem::CalcInitAllyMonsterMaxLevel(rank)});
    world.system<MonsterSystem>().AddMonsterToFarmAndDestroy(*monster);
    // Should the entity outlive the call above, it is removed here, so that it doesn't remain at
    // the zero position.
    if (IsAlive(monster)) monster->Destroy();
}

}  // namespace

void KeepMonsters(World& world) {
    Entity* town = world.system<TownSystem>().currentTown();
    // Checked before the first change, so a missing town leaves everything as it was.
    if (!IsAlive(town)) throw MorvoException("ﾀｳﾝﾎｰﾙなし");
    AppData::SetStartFlag(AppData::MonsterFarm, true);
    const MapChipData* cauldron =
        MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_MIX);
    // Counts the hint event as run once without running it; if no such event exists, nothing is
    // counted.
    if (EventData* hint = Data::eventData.Find(cauldron->facilityData().hintEvent))
        hint->AddExeCount(1);
    Place(world, kGoodsStore);
    Place(world, kSilverBox);
    for (int box = 0; box < 2; box++) {
        Entity& store = Place(world, kEggBox);
        // The egg kind is (box * level) % 3 above kWoollyEgg. The first box gets kind 0 four
        // times, the second gets 1, 0, 0, 1 for levels 1, 12, 30 and 55.
        for (int level : {1, 12, 30, 55})
            WarehouseSystem::PushGatherableToWarehouse(
                store, world.CreateEgg(At(store), kWoollyEgg + box * level % 3, kGaleRam, level));
    }
    for (int food : {kBread, kCheese, kHoneyCake, kHeatherTea})
        AppData::AddItem(town, Data::itemData.Get(food), 3);
    AppData::AddCoinDeposit(town, *DataCache::silverCoin(), 3);
    SendToFarm(world, kPuffling, 1, 4);
    SendToFarm(world, kThistleHog, 2, 12);
    SendToFarm(world, kGaleRam, 3, 7);
    Location hut = At(Place(world, kHut, 2, Direction::DOWN));
    world.system<CameraScrollSystem>().StartScrollCamera(hut.x, hut.y);
}

void KeepMonstersHere(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    KeepMonsters(menu.world());
    menu.Message("魔物小屋ができました。");
}

void RipenEggs(DebugForm& menu, const Keys& keys) {
    if (!keys.decide) return;
    // Moves the hatching time to the present for growing eggs only; the others keep theirs.
    for (Entity& e : menu.world().GetSubSet(ComponentType::Egg))
        if (e.egg().isGrowing()) e.egg().hatchTimeMillis = AppData::GetTimeMillis();
    Toast::Add("卵がかえりそうです。");
}

}  // namespace game
