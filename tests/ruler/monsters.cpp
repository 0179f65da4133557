/*
 * Fills the monster rooms of the towns and the houses of fighters. KeepMonsters first looks
 * through the finished rooms, where it hatches an egg or fills an empty room, and returns after
 * the first such deed. Otherwise it turns to the shop, then to the fighters, and at last to a
 * further room for waiting eggs. Bought monsters arrive on the farm, so it takes a later call to
 * move them into a room. The helpers for the shop and the farm work through the game's screens and
 * then check the state of the game to see whether it worked.
 */
#include <algorithm>

#include "game/combat/monster_system.h"
#include "game/common/app_data.h"
#include "game/common/clock.h"
#include "game/common/save_keys.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/job_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/human_component.h"
#include "game/ecs/components/land_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/monster_component.h"
#include "game/ecs/components/resident_component.h"
#include "game/ecs/senses.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/map/chip_place_system.h"
#include "game/progress/terms.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/monsters/open.h"
#include "game/screens/screen_types.h"
#include "game/screens/sub_form.h"
#include "game/town/egg_system.h"
#include "game/town/land_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "ruler.h"

// Monsters in huts protect their town, and monsters in houses join their owner's fights against
// bosses. They hatch from eggs or are bought in the shop, which sends them to the farm.
namespace game {
namespace {

// Each ribbon raises the level of the shop's monsters.
bool RaiseShop(Ruler& ruler) {
    // These are the positions of the buttons that Press takes, so their order must follow the
    // screen.
    enum { kBuy, kRank, kLevel };
    int before = AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL);
    ruler.Open(CreateSelectForm(MODE_SELECT_MONSTER_SHOP, nullptr, nullptr));
    ruler.Press(kLevel);
    if (ruler.top() && ruler.top()->type_ == TYPE_DIALOG) ruler.Press(1);
    ruler.CloseAll();
    // Only a higher saved level counts as success, which ends the loop in BuyMonster when a press
    // has no effect.
    return AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL) > before;
}

// Whether there is a shop, and a farm to which it sends the monsters.
bool HasMonsterShop(Ruler& ruler) {
    return ruler.House(MapChipData::CATEGORY_MONSTER_SHOP) &&
           ruler.House(MapChipData::CATEGORY_MONSTER_FARM);
}

// Buys the strongest monster of the day.
bool BuyMonster(Ruler& ruler) {
    constexpr int kRibbon = 10, kGrown = 50;
    const ItemData& silver = *DataCache::silverCoin();
    if (!HasMonsterShop(ruler)) return false;
    if (!MonsterSystem::isMonsterFarmAvailable()) {  // the first visit opens it
        ruler.Open(CreateMonsterFarmList(MODE_FARM_READ_LIST, nullptr, nullptr));
        ruler.CloseAll();
    }
    while (Data::itemData.Get(kRibbon).stock() > 0 && RaiseShop(ruler)) {
    }
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    auto payer = std::ranges::find_if(
        towns, [&](const Entity* town) { return AppData::GetCoinDeposit(town, silver) > 0; });
    if (payer == towns.end()) return ruler.report.shortOf["silver"]++, false;
    ruler.world.system<TownSystem>().SetCurrentTown(*payer);
    int row = 0, best = -1, most = 0;  // in the order of the shop's list
    // Kinds already bought today or not on sale get no row, so that the count matches the list on
    // the screen. With strengths 30, 45 and 45 after a skipped kind, the rows are 0, 1 and 2, and
    // best is 1, because a tie keeps the earlier row.
    for (const MonsterData& kind : Data::monsterData) {
        if (kind.lastBuyDay() == AppData::GetDayNumber() ||
            !AppData::CheckTerm(kind.saleCond, false))
            continue;
        int strength = kind.GetParameter(Param::Attack, kGrown);
        if (strength > most) most = strength, best = row;
        row++;
    }
    if (best == -1) return false;
    auto& farm = ruler.world.system<MonsterSystem>();
    int before = farm.monstersNumInFarm();
    ruler.Open(CreateMonsterShop());
    ruler.Pick(best);
    ruler.Pick(best);
    ruler.CloseAll();
    bool came = farm.monstersNumInFarm() > before;
    if (came) ruler.report.tries["monsters bought"]++;
    ruler.Log(came ? fmt::format("buys a monster of Lv {}",
                                 AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL))
                   : "cannot buy a monster");
    return came;
}

// The row in the list of the farm; −1: there is no monster.
int StrongestOnFarm(Ruler& ruler) {
    Entities all = ruler.world.system<MonsterSystem>().GetMonstersInFarm();
    // Judges by the sum of maximum HP and attack; the first of equals wins. The result is used as
    // a row, so the list on the screen must have the same order as this one.
    auto best = std::ranges::max_element(all, {}, [](Entity* e) {
        return Param::GetMaxValue(e, Param::HP) + Param::GetValue(e, Param::Attack);
    });
    return best == all.end() ? -1 : int(best - all.begin());
}

// Sends a monster to the farm if the shop sells much stronger ones.
bool SendOldOneAway(Ruler& ruler, Entity& monster) {
    constexpr int kMuch = 12;
    enum { kProfile, kToFarm, kYes = 1 };
    // With the shop at Lv 20 a monster of level 8 may go, while one of level 9 stays.
    if (!MonsterSystem::isMonsterFarmAvailable() ||
        AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL) < monster.monster().level + kMuch)
        return false;
    ruler.Open(CreateSelectForm(MODE_SELECT_MONSTER_BED, &monster, nullptr));
    ruler.Press(kToFarm);
    if (ruler.top() && ruler.top()->type_ == TYPE_DIALOG) ruler.Press(kYes);
    ruler.CloseAll();
    // Success means that this entity no longer lives, so the caller must not use the monster after
    // true.
    return !IsAlive(&monster);
}

// Gives the best fighters monsters for their houses, which join them against bosses.
bool LodgeWithHeroes(Ruler& ruler) {
    const MapChipData* bed = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_ROOM);
    if (!HasMonsterShop(ruler) || !bed || !bed->isFound()) return false;
    for (Entity* hero : Heroes(ruler)) {
        ruler.world.system<TownSystem>().SetCurrentTown(hero->resident().town);
        Entities monsters = MonsterSystem::SearchAllyMonstersInHouse(*hero);
        // A replacement is bought at once. The result is true even if that fails, because the old
        // monster has already left the house.
        for (Entity* monster : monsters)
            if (SendOldOneAway(ruler, *monster)) return BuyMonster(ruler), true;
        if (!monsters.empty() || !LandSystem::IsHouseowner(hero)) continue;
        std::vector<Cost> costs = ChipPlaceSystem::GetCosts(1, *bed);
        // The first fighter who lacks a monster decides: if his bed is too expensive, the ruler
        // saves for it and the search stops instead of trying the others.
        if (!ruler.Affords(costs)) return ruler.SaveFor(costs), false;
        if (Furnish(ruler, bed, hero->resident().land)) return true;
    }
    return false;
}

}  // namespace

bool KeepMonsters(Ruler& ruler) {
    constexpr int kSome = 4;
    enum { kEgg, kCall };
    const MapChipData* bed = MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_ROOM);
    auto& towns = ruler.world.system<TownSystem>();
    if (!ruler.town() || !ruler.Seldom(30, kSome)) return false;
    bool anyVacant = false;
    for (Entity& room : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!room.hasMapChip() || !room.hasCell() || room.hasConstruction()) continue;
        auto button = ButtonOf(room);
        Entity* town = button ? towns.SearchTown(At(room).x, At(room).y) : nullptr;
        if (!town) continue;
        if (button->button == ButtonIds::HatchingMonsterEgg) {
            PressFacilityButton(button->button, room);
            ruler.CloseAll();
            ruler.report.tries["eggs hatched"]++;
            ruler.Log("hatches a monster");
            return true;
        }
        if (button->button != ButtonIds::SetMonsterEgg) continue;
        // Remembered even if nothing can fill the room now, because an empty room is the reason to
        // buy at the shop below.
        anyVacant = true;
        bool hasEggs = !ruler.world.system<EggSystem>().SearchEggsInWarehouse(town).empty();
        int strongest = StrongestOnFarm(ruler);
        if (!hasEggs && strongest == -1) continue;
        towns.SetCurrentTown(town);
        PressFacilityButton(button->button, room);
        // A monster on the farm goes before an egg. With strongest at 2 this calls the monster in
        // row 2; with -1 it chooses the eggs and takes row 0, which is there because the check
        // above has found an egg.
        ruler.Press(strongest == -1 ? kEgg : kCall);
        ruler.Pick(std::max(strongest, 0));
        ruler.Pick(std::max(strongest, 0));
        ruler.CloseAll();
        ruler.Log(strongest == -1 ? "puts an egg into its room" : "calls a monster from the farm");
        return true;
    }
    if (anyVacant && BuyMonster(ruler)) return true;
    bool hasEggs = !ruler.world.system<EggSystem>().SearchEggsInWarehouse(ruler.town()).empty();
    // A further room is furnished only while eggs wait in the warehouse of the ruler's town.
    return LodgeWithHeroes(ruler) || (hasEggs && Furnish(ruler, bed));
}

}  // namespace game
