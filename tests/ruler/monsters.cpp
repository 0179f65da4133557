#include <algorithm>

#include "game/combat/monster_system.h"
#include "game/data/data.h"
#include "game/data/data_cache.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/monster_data.h"
#include "game/data/param.h"
#include "game/economy/facility_buttons.h"
#include "game/economy/holdings.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/main/app_data.h"
#include "game/main/clock.h"
#include "game/main/save_keys.h"
#include "game/progress/terms.h"
#include "game/screens/monsters/monster_screens.h"
#include "game/screens/screen_table.h"
#include "game/screens/sub_form.h"
#include "game/town/egg_system.h"
#include "game/town/town_system.h"
#include "game/view/button_ids.h"
#include "ruler.h"

// Those in the huts guard their town, those in somebody's house go along with him against bosses.
// They hatch from eggs, or come from the shop by way of the farm.
namespace game {
namespace {

// A ribbon each makes the shop's monsters stronger.
bool RaiseShop(Ruler& ruler) {
    enum { kBuy, kRank, kLevel };
    int before = AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL);
    ruler.Open(CreateSelectForm(MODE_SELECT_MONSTER_SHOP, nullptr, nullptr));
    ruler.Press(kLevel);
    if (ruler.top() && ruler.top()->type_ == TYPE_DIALOG) ruler.Press(1);
    ruler.CloseAll();
    return AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL) > before;
}

// The strongest of the day goes to the farm.
bool BuyMonster(Ruler& ruler) {
    constexpr int kRibbon = 10;
    const ItemData& silver = *DataCache::silverCoin();
    if (!ruler.House(MapChipData::CATEGORY_MONSTER_SHOP) ||
        !ruler.House(MapChipData::CATEGORY_MONSTER_FARM))
        return false;
    if (!MonsterSystem::isMonsterFarmAvailable()) {  // it opens with the first visit
        ruler.Open(CreateMonsterFarmList(MODE_FARM_READ_LIST, nullptr, nullptr));
        ruler.CloseAll();
    }
    while (Data::itemData.Get(kRibbon).stock() > 0 && RaiseShop(ruler)) {
    }
    const Entities& towns = ruler.world.system<TownSystem>().towns();
    auto payer = std::ranges::find_if(
        towns, [&](const Entity* town) { return AppData::GetCoinDeposit(town, silver) > 0; });
    if (payer == towns.end()) return false;
    ruler.world.system<TownSystem>().SetCurrentTown(*payer);
    int row = 0, best = -1, most = 0;  // as the shop lists them
    for (const MonsterData& kind : Data::monsterData) {
        if (kind.lastBuyDay() >= AppData::GetDayNumber() ||
            !AppData::CheckTerm(kind.saleCond, false))
            continue;
        constexpr int kGrown = 50;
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
    ruler.Log(came ? fmt::format("buys a monster of Lv {}",
                                 AppData::Saved(AppData::SAVEI_MONSTER_SHOP_LEVEL))
                   : "cannot buy a monster");
    return came;
}

}  // namespace

bool KeepMonsters(Ruler& ruler) {
    constexpr int kSome = 12;
    enum { kEgg, kCall };
    if (!ruler.town() || !ruler.Seldom(30, kSome)) return false;
    bool hasEggs = !ruler.world.system<EggSystem>().SearchEggsInWarehouse(ruler.town()).empty();
    bool isFarmEmpty = ruler.world.system<MonsterSystem>().monstersNumInFarm() == 0;
    bool anyVacant = false;
    for (Entity& room : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!room.hasMapChip() || !room.hasCell() || room.hasConstruction() ||
            room.facility().belongTown != ruler.town())
            continue;
        auto button = ButtonOf(room);
        if (button && button->button == ButtonIds::HatchingMonsterEgg) {
            PressFacilityButton(button->button, room);
            ruler.CloseAll();
            ruler.Log("hatches a monster");
            return true;
        }
        if (!button || button->button != ButtonIds::SetMonsterEgg) continue;
        anyVacant = true;
        if (!hasEggs && isFarmEmpty) continue;
        PressFacilityButton(button->button, room);
        ruler.Press(hasEggs ? kEgg : kCall);
        ruler.Pick(0);
        ruler.Pick(0);
        ruler.CloseAll();
        ruler.Log(hasEggs ? "puts an egg into its room" : "calls a monster from the farm");
        return true;
    }
    if (anyVacant) return BuyMonster(ruler);
    return hasEggs &&
           Furnish(ruler, MapChipData::FirstDataCategoryOf(MapChipData::CATEGORY_MONSTER_ROOM));
}

}  // namespace game
