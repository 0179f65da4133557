#include <algorithm>
#include <climits>

#include "game/data/data.h"
#include "game/data/facility_data.h"
#include "game/data/item_data.h"
#include "game/data/map_chip_data.h"
#include "game/data/param.h"
#include "game/economy/facility_system.h"
#include "game/economy/holdings.h"
#include "game/economy/trade.h"
#include "game/ecs/components/facility_component.h"
#include "game/ecs/components/map_chip_component.h"
#include "game/ecs/components/town_component.h"
#include "game/ecs/subset.h"
#include "game/ecs/world.h"
#include "game/screens/town/open.h"
#include "game/town/town_system.h"
#include "language/language.h"
#include "ruler.h"

// Uses spare materials for new levels of buildings. A level counts for all buildings of the same
// kind.
namespace game {
namespace {

// The ruler saves for the next building, but may use materials of a nearly full store.
bool CanSpend(Ruler& ruler, int type, int amount) {
    constexpr int kPart = 2;
    return RunsOver(type) ? AppData::GetPoint(type) >= amount * kPart
                          : ruler.wanted.empty() && ruler.Spare(type) >= amount;
}

// Finds the building whose next level uses the smallest part of the stores, or with `dearest` the
// largest. With `hasGoods` the town must have the needed items, otherwise it must not have them.
Entity* NextStep(Ruler& ruler, bool hasGoods, bool dearest) {
    constexpr int kTooMuch = INT_MAX / 10;
    Entity* best = nullptr;
    int bestPart = dearest ? 0 : kTooMuch;
    for (Entity& e : ruler.world.GetSubSet(ComponentType::Facility)) {
        if (!e.hasMapChip() || !e.hasCell()) continue;
        const FacilityComponent& facility = e.facility();
        if (facility.belongTown != ruler.town() || !FacilitySystem::CanLevelUp(&e) ||
            e.mapChip().GetData().category == MapChipData::CATEGORY_BARRIER ||
            FacilitySystem::CheckLvupItems(e) != hasGoods)
            continue;
        Ints costs = facility.GetData().EnumerateLvupCost(facility.limitLevel());
        int part = 0;
        for (int type = 0; type < int(costs.size()); type++)
            if (int amount = costs[size_t(type)]; amount > 0)
                part += CanSpend(ruler, type, amount) ? amount * 100 / AppData::GetPoint(type)
                                                      : kTooMuch;
        if (part < kTooMuch && (part < bestPart) != dearest) best = &e, bestPart = part;
    }
    return best;
}

// Buys the items for the next level, for instance nails and bricks, if the town has enough
// materials.
bool BuyForNextStep(Ruler& ruler) {
    const Entity* building = NextStep(ruler, false, false);
    if (!building) return false;
    const FacilityComponent& facility = building->facility();
    std::set<int> goods;
    for (auto [id, number] : facility.GetData().EnumerateLevelupItems(facility.limitLevel())) {
        const ItemData& item = Data::itemData.Get(id);
        if (AppData::GetHeld(ruler.town(), item) >= number) continue;
        if (item.IsCoinItem()) return false;
        goods.insert(id);
    }
    return BuyGoods(ruler, goods);
}

bool TakeNextStep(Ruler& ruler, bool dearest) {
    Entity* building = NextStep(ruler, true, dearest);
    if (!building) return BuyForNextStep(ruler);
    ruler.Open(CreateFacilityLvupConfirm(building));
    ruler.Press(0);
    ruler.CloseAll();
    std::string name = Language::LT(building->mapChip().GetData().name);
    if (!building->facility().isUpgrading()) {
        ruler.report.refused["a better " + name]++;
        return false;
    }
    ruler.Log("improves " + name);
    ruler.report.improved[name]++;
    return ruler.builds = true;
}

}  // namespace

bool RunsOver(int type) {
    constexpr int kSoon = 95;  // percent of the stores
    return AppData::GetPoint(type) * 100 >= AppData::GetMaxPoint(type) * kSoon;
}

bool Improve(Ruler& ruler) {
    constexpr int kSome = 4;
    Entity* town = ruler.town();
    return town && ruler.Seldom(500000 + town->town().id, kSome) && TakeNextStep(ruler, false);
}

// Uses up materials before a store is full. This takes two touches for each level.
bool UseUp(Ruler& ruler) {
    constexpr int kSome = 2, kAtOnce = 3;
    Entity* town = ruler.town();
    if (!town || !ruler.Seldom(540000 + town->town().id, kSome)) return false;
    PayForStudies(ruler);
    for (int type = Param::Grass; type <= Param::MagicStone; type++)
        for (int i = 0; i < kAtOnce && RunsOver(type) && TakeNextStep(ruler, true); i++) {
        }
    return false;
}

// Uses spare coins and presents.
bool Spend(Ruler& ruler) {
    constexpr int kCopper = 600, kDiamonds = 500, kSome = 6;
    if (!ruler.Seldom(52, kSome)) return false;  // because there are other things to do
    int copper = 0;
    for (const Entity* town : ruler.world.system<TownSystem>().towns())
        copper = std::max(copper, AppData::GetHeld(town, *ItemData::CopperCoinItem()));
    bool buys = (copper > kCopper || AppData::GetCoin() > kDiamonds) && Trade(ruler);
    bool uses = UseGoods(ruler);
    return Feed(ruler, nullptr) || buys || uses;
}

}  // namespace game
